/*
 * Writes and speaks the same count. For both, null means that ownership doesn't matter, while 0 is
 * a real count: 0 of 12 still gives "0/12". Numbers are formatted before they go into the
 * translation.
 */
import { formatLocaleNumber, type Translate } from '@app/lib/i18n';

/** Such as "3/12"; where it doesn't matter what is owned, the total alone. */
export const countText = (total: number, collected: number | null): string =>
  collected === null
    ? formatLocaleNumber(total)
    : `${formatLocaleNumber(collected)}/${formatLocaleNumber(total)}`;

export function countA11y(t: Translate, label: string, total: number, collected: number | null): string {
  const count =
    collected === null
      ? formatLocaleNumber(total)
      : t('a11y.collectedOf', {
          collected: formatLocaleNumber(collected),
          total: formatLocaleNumber(total),
        });
  return t('components.statsRarities.statA11y', { label, count });
}
