import { useMemo } from 'react';
import { CollectionStats, CopyRarities } from '@app/components/lists/CollectionStats';
import { toggleCollectionValueHidden, useCollectionValueHidden } from '@app/lib/collectionValue';
import type { OwnedMap } from '@app/lib/userData/changes';
import { useOwnedMap } from '@app/lib/userData/hooks';
import { useListValues, useUserDataReady } from '@app/lib/userData/joinHooks';
import { ALL_LISTS } from '@app/lib/userData/joins';
import type { ListCounts } from '@app/lib/userData/records';
import { useAppState } from '@app/store/useAppState';

/** Above the lists: all that is in them, together. */
export function CollectionHeader() {
  const uid = useAppState(({ loginReducer }) => loginReducer.uid) ?? '';
  const owned = useOwnedMap();
  const counts = useMemo(() => countAll(owned), [owned]);
  const all = useListValues('all');
  const isReady = useUserDataReady();
  const stats = {
    counts,
    values: all.values.get(ALL_LISTS),
    loading: all.loading || (uid !== '' && !isReady),
  };
  return (
    <>
      <CollectionStats
        {...stats}
        id={uid}
        hidden={useCollectionValueHidden()}
        onToggleHidden={toggleCollectionValueHidden}
      />
      <CopyRarities {...stats} layoutKey={`collection:${uid}`} />
    </>
  );
}

function countAll(owned: OwnedMap): ListCounts {
  const counts: ListCounts = { totalCount: 0, uniques: owned.size, variantCounts: {} };
  for (const { total, variants } of owned.values()) {
    counts.totalCount += total;
    for (const [code, quantity] of Object.entries(variants))
      counts.variantCounts[code] = (counts.variantCounts[code] ?? 0) + quantity;
  }
  return counts;
}
