import { useImperativeHandle, useRef, useState, type ReactNode, type Ref } from 'react';
import { useNavigation } from '@react-navigation/core';
import { AppLogo } from '@app/components/ui/AppLogo';
import { Disclaimer } from '@app/components/catalog/Disclaimer';
import { AppbarHeader, BackAction, HeaderScrollShadow } from '@app/components/ui/Header';
import { useKeyboardHeight } from '@app/components/ui/layer';
import { Pressable } from '@app/components/ui/Pressable';
import { Scroller } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { classNames } from '@app/utils/classNames';
import { liveValue } from '@app/utils/liveValue';
import styles from './AuthScreenLayout.module.css';

export interface AuthLayout {
  scrollToEnd(): void;
}

interface Props {
  ref?: Ref<AuthLayout>;
  title: string;
  /** A control in the header, opposite the back button. */
  headerRight?: ReactNode;
  /** Leads to another of these screens. */
  footer?: ReactNode;
  children: ReactNode;
}

/** The layout of all screens for signing in, with the content in the middle and above the keyboard. */
export function AuthScreenLayout({ ref, title, headerRight, footer, children }: Props) {
  const navigation = useNavigation();
  // Whether there is a screen to go back to within the tab. Changing tabs is the tab bar's job.
  const canGoBack = [navigation, navigation.getParent()].some(
    (stack) => stack && stack.getState()!.index > 0,
  );
  const screen = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const [scrollY] = useState(() => liveValue(0));
  const keyboardHeight = useKeyboardHeight(screen);
  useImperativeHandle(ref, () => ({
    scrollToEnd: () => scroller.current?.scrollTo({ top: scroller.current.scrollHeight }),
  }));
  return (
    <div ref={screen} className={styles.screen} style={{ paddingBlockEnd: keyboardHeight }}>
      <AppbarHeader className={styles.header} start={canGoBack && <BackAction />} end={headerRight} />
      <HeaderScrollShadow scrollY={scrollY} />
      <Scroller
        ref={scroller}
        scrollY={scrollY}
        className={styles.scroller}
        contentClassName={classNames(styles.column, keyboardHeight === 0 && styles.resting)}
      >
        <span className={styles.logo}>
          <AppLogo size={88} />
        </span>
        <CustomText as="h1" tabIndex={-1} className={styles.title}>
          {title}
        </CustomText>
        {children}
        <footer className={styles.footer}>
          {footer}
          <Disclaimer />
        </footer>
      </Scroller>
    </div>
  );
}

export const AuthSwitchLink = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Pressable className={styles.switch} onPress={onPress}>
    {label}
  </Pressable>
);
