/** Which version of an item is to be watched, while the user chooses. */
import type { ScaleStep } from '@app/lib/catalog/grading';
import { conditionApplies } from '@app/lib/catalog/regions';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { BARE_VERSION, sameWatchVersion, type WatchVersion } from '@app/lib/userData/fields';

export interface VersionChoice {
  /** Null for any printing. */
  variant: VariantCode | null;
  graded: boolean;
  /** Company and grade are kept while the choice is ungraded, so that grading it again brings them back. */
  company: string | null;
  gradeName: string | null;
  gradeNumber: ScaleStep['number'];
}

interface Item {
  productType: number;
  variants: readonly VariantCode[];
}

export const choiceOf = ({ variant, grade }: WatchVersion): VersionChoice => ({
  variant,
  graded: grade !== null,
  company: grade?.company ?? null,
  gradeName: grade?.name ?? null,
  gradeNumber: grade?.number ?? null,
});

/** The first plain version that isn't watched yet. */
export function firstFreeVersion(item: Item, watched: readonly WatchVersion[]): WatchVersion {
  const printings = item.variants.length > 1 ? item.variants : [];
  const versions = [BARE_VERSION, ...printings.map((variant) => ({ variant, grade: null }))];
  return (
    versions.find((version) => !watched.some((other) => sameWatchVersion(version, other))) ?? BARE_VERSION
  );
}

/** Null while a grade is missing. */
export function candidateOf(choice: VersionChoice, item: Item): WatchVersion | null {
  const { company, gradeName: name, gradeNumber: number } = choice;
  // Where there is one printing, it needs no mention.
  const variant = item.variants.length > 1 ? choice.variant : null;
  if (!choice.graded || !conditionApplies(item)) return { variant, grade: null };
  return company && name ? { variant, grade: { company, name, number } } : null;
}
