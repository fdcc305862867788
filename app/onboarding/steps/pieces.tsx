import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import styles from './steps.module.css';

/** The page's heading, which gets the focus once the page has arrived, for keyboards and screen readers. */
export function StepTitle({ children }: { children: ReactNode }) {
  return (
    <CustomText as="h1" tabIndex={-1} className={styles.title}>
      {children}
    </CustomText>
  );
}

export function OnboardingHero({ icon }: { icon: GlyphName }) {
  return (
    <span className={styles.hero} aria-hidden>
      <MaterialDesignIcons name={icon} className={styles.heroIcon} />
    </span>
  );
}

/** The round ground of a row's icon. */
export function OnboardingDisc({ children }: { children: ReactNode }) {
  return (
    <span className={styles.disc} aria-hidden>
      {children}
    </span>
  );
}
