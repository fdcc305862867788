/*
 * Lists the sets that moved most under a shared heading, with a button that leads to the full
 * list. The parent ranks and cuts the entries and handles the taps. The loaded rows and their
 * skeleton use the same frame, so the heading stays in place when the data arrives.
 */
import type { ReactNode } from 'react';
import { SetMoverRow, SetRowsSkeleton } from '@app/components/market/Movers';
import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import type { CatalogSet } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import type { IndexWindow, SealedSetIndexEntry, SetIndexEntry } from '@app/lib/market/indexes';
import styles from './MarketMovers.module.css';

interface Props {
  entries: readonly (SetIndexEntry | SealedSetIndexEntry)[];
  /**
   * Looked up by set id for each entry. A set missing here reaches its row as undefined.
   */
  sets: ReadonlyMap<number, CatalogSet>;
  /**
   * The window whose change the rows show. It should be the one the entries were ranked by, or the
   * order will look wrong.
   */
  changeKey: IndexWindow;
  onSeeAll: () => void;
  onPressSet: (setId: number) => void;
}

export const SetMoversRow = ({ entries, sets, changeKey, onSeeAll, onPressSet }: Props) => (
  <Block onSeeAll={onSeeAll}>
    {entries.map((entry) => (
      <SetMoverRow
        key={entry.setId}
        set={sets.get(entry.setId)}
        entry={entry}
        changeKey={changeKey}
        onPress={() => onPressSet(entry.setId)}
      />
    ))}
  </Block>
);

/**
 * Passes no `onSeeAll`, so the frame leaves out the button until there are entries.
 */
export const SetMoversRowSkeleton = ({ rows }: { rows: number }) => (
  <Block>
    <SetRowsSkeleton count={rows} />
  </Block>
);

function Block({ onSeeAll, children }: { onSeeAll?: () => void; children: ReactNode }) {
  const { t } = useTranslation();
  return (
    <section>
      <div className={styles.blockTitle}>
        <CustomText as="h2" variant="section" numberOfLines={2}>
          {t('components.market.setMovers.title')}
        </CustomText>
        {onSeeAll && (
          <Button compact onPress={onSeeAll}>
            {t('components.market.setMovers.seeAll')}
          </Button>
        )}
      </div>
      <div className={styles.rows}>{children}</div>
    </section>
  );
}
