/** What the screens of indexes have in common. */
import { useState, type ReactNode } from 'react';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { ScrollView } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { liveValue } from '@app/utils/liveValue';
import styles from './market.module.css';

export function Page({ children }: { children: ReactNode }) {
  const [scrollY] = useState(() => liveValue(0));
  return (
    <div className={styles.screen}>
      <HeaderScrollShadow scrollY={scrollY} />
      <ScrollView scrollY={scrollY} contentClassName={styles.page}>
        {children}
      </ScrollView>
    </div>
  );
}

export const AboutBlock = ({ title, body }: { title: string; body: string }) => (
  <section className={styles.about}>
    <CustomText as="h2" variant="section">
      {title}
    </CustomText>
    <CustomText as="p" variant="bodyMedium" className={styles.subtle}>
      {body}
    </CustomText>
  </section>
);
