/** How the versions of an item that somebody watches are called. */
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { getVariantLabel, getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import type { Translate } from '@app/lib/i18n';
import type { WatchVersion } from '@app/lib/userData/fields';
import type { WatchedVersionsInfo } from './useWatchedVersions';

export const isBareVersion = ({ variant, grade }: WatchVersion): boolean =>
  variant === null && grade === null;

/** The printing is named where an item has several. */
export function versionLine(t: Translate, { variant, grade }: WatchVersion, showPrinting: boolean): string {
  const gradeText = grade ? gradeShortLabel(grade) : t('components.grading.entry.raw');
  if (!showPrinting) return gradeText;
  const printing = variant ? getVariantLabel(variant) : t('components.watchlist.version.anyPrinting');
  return `${printing} · ${gradeText}`;
}

/** The shortest label of a version, empty for one without any details. */
export const versionChip = ({ variant, grade }: WatchVersion): string =>
  [variant && getVariantShortLabel(variant), grade && gradeShortLabel(grade)].filter(Boolean).join(' · ');

export function watchedChipLabel({ versions }: Pick<WatchedVersionsInfo, 'versions'>): string {
  const first = versions.map(({ entry }) => versionChip(entry)).find(Boolean) ?? '★';
  return versions.length > 1 ? `${first} +${versions.length - 1}` : first;
}

/** Cells don't load their items, and so don't know whether there are several printings. */
export const watchedA11y = (
  t: Translate,
  { versions, hasPrintings }: Pick<WatchedVersionsInfo, 'versions' | 'hasPrintings'>,
): string =>
  t('components.watchlist.version.chipA11y', {
    versions: versions
      .map(({ entry }) => versionLine(t, entry, hasPrintings || entry.variant !== null))
      .join(', '),
  });
