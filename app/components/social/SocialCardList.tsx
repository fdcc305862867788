import { useMemo, useRef, type ReactNode } from 'react';
import { Rows } from '@app/components/ui/scroll/Rows';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import type { SocialCardRef } from '@app/services/social';
import { SocialCardRow } from './SocialCardRow';
import styles from './SocialCardRow.module.css';

/** Where a sheet full of cards rests. */
export const CARD_SHEET_PLACES = ['60%', '100%'] as const;
const ROW_HEIGHT = 77;

interface Props {
  title: string;
  cards: readonly SocialCardRef[];
  onPressCard: (itemId: number) => void;
  /** Between the title and the cards: what there is to say while there are none. */
  children?: ReactNode;
}

/** Fills a sheet with any number of cards. */
export function SocialCardList({ title, cards, onPressCard, children }: Props) {
  const ids = useMemo(() => [...new Set(cards.map(({ itemId }) => itemId))], [cards]);
  const { rows: items, loading } = useItems(ids);
  const scroller = useRef<HTMLDivElement>(null);
  const top = useRef<HTMLDivElement>(null);
  return (
    <div ref={scroller} className={styles.sheet} data-sheet-scroller="">
      <div ref={top}>
        <CustomText as="h2" variant="title" numberOfLines={2} className={styles.title}>
          {title}
        </CustomText>
        {children}
      </div>
      <Rows
        scroller={scroller}
        header={top}
        data={cards}
        // A card can be there twice, in the same printing.
        keyExtractor={({ itemId, variant }, index) => `${itemId}-${variant ?? ''}-${index}`}
        rowHeight={ROW_HEIGHT}
        renderItem={(card) => (
          <SocialCardRow
            card={card}
            item={items.get(String(card.itemId))}
            loading={loading}
            onPress={() => onPressCard(card.itemId)}
          />
        )}
      />
    </div>
  );
}
