import { useMemo, useRef } from 'react';
import { SocialCardRow } from '@app/components/social/SocialCardRow';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { Rows } from '@app/components/ui/scroll/Rows';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { useTranslation } from '@app/lib/i18n';
import type { OverlapPayload } from '@app/lib/sheets/profile';
import styles from './WatchlistOverlapSheet.module.css';

const SNAP_POINTS = ['60%', '100%'] as const;
const ROW_HEIGHT = 77;

/** The cards that another collector has and the user is looking for. */
export default function WatchlistOverlapSheet(props: HostedSheetProps<OverlapPayload>) {
  const { t } = useTranslation();
  return (
    <HostedSheet
      {...props}
      Content={Overlap}
      snapPoints={SNAP_POINTS}
      accessibilityLabel={t('screens:profile.overlapTitle')}
      testID="overlap-sheet"
    />
  );
}

function Overlap({ request, close }: SheetContentProps<OverlapPayload>) {
  const { t } = useTranslation();
  const { items: cards, onPressCard } = request;
  const ids = useMemo(() => [...new Set(cards.map(({ itemId }) => itemId))], [cards]);
  const { rows: items, loading } = useItems(ids);
  const scroller = useRef<HTMLDivElement>(null);
  const top = useRef<HTMLDivElement>(null);
  return (
    <div ref={scroller} className={styles.cards} data-sheet-scroller="">
      <div ref={top}>
        <CustomText as="h2" variant="title" className={styles.title}>
          {t('screens:profile.overlapTitle')}
        </CustomText>
      </div>
      <Rows
        scroller={scroller}
        header={top}
        data={cards}
        keyExtractor={({ itemId, variant }) => `${itemId}-${variant ?? ''}`}
        rowHeight={ROW_HEIGHT}
        renderItem={(card) => (
          <SocialCardRow
            card={card}
            item={items.get(String(card.itemId))}
            loading={loading}
            onPress={() => {
              close();
              onPressCard(card.itemId);
            }}
          />
        )}
      />
    </div>
  );
}
