import type { ListValueStats } from '@app/lib/userData/joins';
import type { ListCounts } from '@app/lib/userData/records';

type Copies = Pick<ListCounts, 'totalCount' | 'uniques'>;
type Sealed = Pick<ListValueStats, 'sealedCount' | 'sealedUniques'>;

/** Cards and sealed products apart. What is sealed may be known a moment later than the copies. */
export function splitCounts({ totalCount, uniques }: Copies, values: Sealed | undefined) {
  const { sealedCount, sealedUniques } = values ?? { sealedCount: 0, sealedUniques: 0 };
  return {
    cards: Math.max(0, totalCount - sealedCount),
    uniqueCards: Math.max(0, uniques - sealedUniques),
    sealed: sealedCount,
  };
}
