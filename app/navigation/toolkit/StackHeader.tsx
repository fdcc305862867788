/*
 * Builds an app bar from a screen's options. A render function given there wins, even if it draws
 * nothing; otherwise the bar falls back to a back button, if there is somewhere to go back to, and
 * a non-empty title.
 */
import { AppbarHeader, BackAction, HeaderTitleBlock, type HeaderOptions } from '@app/components/ui/Header';
import styles from './toolkit.module.css';

interface StackHeaderProps {
  options: HeaderOptions;
  canGoBack: boolean;
}

/** The header of a screen that doesn't draw its own. */
export function StackHeader({ options, canGoBack }: StackHeaderProps) {
  const { title = '', headerTitle, headerLeft, headerRight, headerStyle, headerShadowVisible } = options;
  return (
    <AppbarHeader
      className={headerShadowVisible === false ? '' : styles.raised}
      style={headerStyle}
      start={headerLeft ? headerLeft() : canGoBack && <BackAction />}
      end={headerRight?.()}
    >
      {headerTitle ? headerTitle() : title && <HeaderTitleBlock title={title} />}
    </AppbarHeader>
  );
}
