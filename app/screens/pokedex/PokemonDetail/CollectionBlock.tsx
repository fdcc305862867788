/*
 * Shows a progress bar for each region and below them a list of figures: overall completion,
 * copies and values. Each part leaves out the regions that have nothing to show in it, so a region
 * may have a bar but no copies or value. When a `shape` is passed, a skeleton with that many rows
 * stands under the same title instead.
 */
import {
  ProgressBar,
  SkeletonBar,
  SkeletonGroup,
  SkeletonLine,
  SKELETON_RADIUS,
} from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { REGION_CODE } from '@app/lib/catalog/regionLabels';
import { REGIONS, type Region } from '@app/lib/catalog/regions';
import { formatLocaleNumber, formatNumber, useTranslation } from '@app/lib/i18n';
import { Block } from './Block';
import { Figures } from './Figures';
import styles from './PokemonDetail.module.css';
import type { StatsShape } from './statsShape';
import type { PokemonCollectionStats } from './usePokemonCollectionStats';

/**
 * The keys are written out for each region, and the Record type makes it a type error to add a
 * region without one.
 */
const COPIES: Readonly<Record<Region, string>> = {
  en: 'screens:pokemonDetail.enCopies',
  jp: 'screens:pokemonDetail.jpCopies',
  zh: 'screens:pokemonDetail.zhCopies',
};
const VALUES: Readonly<Record<Region, string>> = {
  en: 'screens:pokemonDetail.enValue',
  jp: 'screens:pokemonDetail.jpValue',
  zh: 'screens:pokemonDetail.zhValue',
};

const PERCENT = { maximumFractionDigits: 1 };

/** How many of the Pokémon's cards the user has, and what they are worth. */
export function CollectionBlock({ stats, shape }: { stats: PokemonCollectionStats; shape?: StatsShape }) {
  const { t } = useTranslation();
  const { regions, overallCompletionPct, currencySymbol } = stats;
  const title = t('screens:pokemonDetail.collection');
  // A shape takes precedence over `stats`, none of whose figures are shown then.
  if (shape)
    return (
      <Block title={title}>
        <CollectionSkeleton shape={shape} />
      </Block>
    );
  // Pairs of label and value, grouped by kind and not by region. With 3 copies in `en` worth 12
  // and one in `jp` without a value, there are four: the overall progress, two counts of copies
  // and one value. A value of null or 0 gets no row, which also makes the `!` below hold.
  // `Figures` uses the labels as keys, so they have to differ.
  const figures = [
    [t('screens:pokemonDetail.overallProgress'), `${formatLocaleNumber(overallCompletionPct, PERCENT)} %`],
    ...REGIONS.filter((region) => regions[region].totalCopies > 0).map((region) => [
      t(COPIES[region]),
      formatLocaleNumber(regions[region].totalCopies),
    ]),
    ...REGIONS.filter((region) => (regions[region].collectionValue ?? 0) > 0).map((region) => [
      t(VALUES[region]),
      currencySymbol + formatNumber(regions[region].collectionValue!),
    ]),
  ];
  return (
    <Block title={title}>
      {REGIONS.filter((region) => regions[region].totalCards > 0).map((region) => {
        // The filter above lets through only regions with cards, so `total` can't be 0 in the
        // division below. With 12 of 48 cards the bar is a quarter full.
        const { collectedCards: collected, totalCards: total } = regions[region];
        const code = REGION_CODE[region];
        // As an image with a label, the row is announced as one sentence instead of a loose code
        // and two numbers.
        return (
          <div
            key={region}
            role="img"
            aria-label={t('screens:pokemonDetail.regionProgressA11y', { region: code, collected, total })}
            className={styles.progressRow}
          >
            <CustomText className={styles.code}>{code}</CustomText>
            <ProgressBar progress={collected / total} height={6} className={styles.bar} />
            <CustomText variant="bodySmall" className={styles.count}>
              {collected}/{total}
            </CustomText>
          </div>
        );
      })}
      <Figures figures={figures} className={styles.figures} />
    </Block>
  );
}

/**
 * Uses the same classes for its rows as the real content, so that the page hardly moves when that
 * takes its place. This depends on `shape` having the right number of rows.
 */
const CollectionSkeleton = ({ shape }: { shape: StatsShape }) => (
  <SkeletonGroup>
    {Array.from({ length: shape.progressRows }, (_, row) => (
      <div key={row} className={styles.progressRow}>
        <SkeletonLine width={18} className={styles.code} />
        <SkeletonBar width="auto" height={6} radius={SKELETON_RADIUS.pill} className={styles.bar} />
        <SkeletonLine variant="bodySmall" width={36} className={styles.count} />
      </div>
    ))}
    <div className={styles.figures}>
      {Array.from({ length: shape.statRows }, (_, row) => (
        <div key={row}>
          <SkeletonLine variant="bodySmall" width="45%" />
          <SkeletonLine variant="bodySmall" width={32} />
        </div>
      ))}
    </div>
  </SkeletonGroup>
);
