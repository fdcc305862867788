/*
 * Draws a sort order as two paths in one icon: a topic on the left and an arrow on the right. The
 * order's text is split into field and direction, and each part picks its path from a table. An
 * order that can't be read still gives a neutral icon.
 */
import type { CardSortOrder } from '@app/lib/catalog/sortOrders';
import styles from './controls.module.css';

/** Lines on a grid of 24 units, each topic within the left 15. */
const TOPICS = {
  name: 'M2 19 8 5l6 14M4.2 14.5h7.6',
  card: 'M6.5 5 4.5 19M12.5 5l-2 14M2.5 9.5h12M2 14.5h12',
  dex: 'M8 5.5a6.5 6.5 0 1 0 0 13a6.5 6.5 0 1 0 0-13M8 10a2 2 0 1 0 0 4a2 2 0 1 0 0-4M1.5 12H6M10 12h4.5',
  rarity:
    'M8 4.5c.7 4.6 2.4 6.6 6.5 7.5c-4.1.9-5.8 2.9-6.5 7.5c-.7-4.6-2.4-6.6-6.5-7.5c4.1-.9 5.8-2.9 6.5-7.5Z',
  date: 'M3 6.5h10.5V19H3ZM3 10.5h10.5M5.8 4.5v3M10.7 4.5v3',
  price: 'M2 5.5h6l6.5 7-6 6L2 12ZM5.3 8.8v.01',
  collected:
    'M6 6a2.7 2.7 0 1 0 0 5.4A2.7 2.7 0 1 0 6 6M1.5 18.5c0-5 9-5 9 0M10.5 6.2c3 .3 3 4.7 0 5M12.5 14.3c1.4.7 2 2.2 2 4.2',
  watched: 'M8 4.8l2 4.6 4.8.4-3.7 3.2 1.2 4.9L8 15.3l-4.3 2.6 1.2-4.9L1.2 9.8 6 9.4Z',
  none: 'M2 7h12M2 12h8.5M2 17h5',
} as const;

/**
 * Drawn around x = 19, to the right of the topics, so any topic and arrow can be combined without
 * overlapping.
 */
const ARROWS = {
  up: 'M19 4v16M16 7l3-3 3 3',
  down: 'M19 4v16M16 17l3 3 3-3',
  both: 'M19 4v16M16 7l3-3 3 3M16 17l3 3 3-3',
} as const;

interface Parts {
  topic: keyof typeof TOPICS;
  arrow: keyof typeof ARROWS;
}

export function sortIconParts(order: string | null | undefined): Parts {
  // "pricedesc" gives the topic "price" and "desc", hence a down arrow. Null, an empty text or one
  // without either ending doesn't match, and the topic becomes empty.
  const [, topic = '', direction] = /^(.*)(asc|desc)$/.exec(order ?? '') ?? [];
  // The own-property test keeps inherited names such as "constructor" from passing as topics.
  if (!Object.hasOwn(TOPICS, topic) || topic === 'none') return { topic: 'none', arrow: 'both' };
  return { topic: topic as Parts['topic'], arrow: direction === 'asc' ? 'up' : 'down' };
}

interface Props {
  sortOrder: CardSortOrder;
  size?: number;
}

/** An icon for the field that a list is sorted by, and the direction. */
export function SortIcon({ sortOrder, size = 24 }: Props) {
  const { topic, arrow } = sortIconParts(sortOrder);
  return (
    <svg viewBox="0 0 24 24" width={size} height={size} className={styles.sortIcon} aria-hidden>
      <path d={TOPICS[topic]} />
      <path d={ARROWS[arrow]} />
    </svg>
  );
}
