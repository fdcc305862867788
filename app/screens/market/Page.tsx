/** The frame of the market's screens. */
import { useState, type ReactNode } from 'react';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { FlatList, ScrollView, type FlatListProps } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { liveValue } from '@app/utils/liveValue';
import styles from './market.module.css';

export function Page({ children }: { children: ReactNode }) {
  // Made once per mounted page and kept across renders. The scroll view and the header's shadow
  // must be given the same one, or the shadow wouldn't follow this page's scrolling.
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

/** A screen with a virtualised list of rows. */
export function ListPage<Item>(props: Omit<FlatListProps<Item>, 'scrollY' | 'contentClassName'>) {
  // Passed after the spread props, as is the class name. Both are also left out of the props type,
  // so a caller can't replace the value that the header's shadow shares with the list.
  const [scrollY] = useState(() => liveValue(0));
  return (
    <div className={styles.screen}>
      <HeaderScrollShadow scrollY={scrollY} />
      <FlatList {...props} scrollY={scrollY} contentClassName={styles.list} />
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
