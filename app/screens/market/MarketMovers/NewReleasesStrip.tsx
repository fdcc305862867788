/*
 * Shows a row of tiles for recently released sets, each with its logo, name, price change and
 * release day. The parent picks the releases and handles the tap, which passes back the id of the
 * set. Placeholder tiles stand in while the list is empty and loading; once loading ends with an
 * empty list, the whole section goes, heading included. Each tile formats its own dates and its
 * value in the user's currency.
 */
import { memo } from 'react';
import { windowSize } from '@platform/windowSize';
import { CachedImage } from '@app/components/ui/CachedImage';
import { SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { formatDay, formatPct } from '@app/lib/market/indexes';
import { useAppState } from '@app/store/useAppState';
import type { NewRelease } from './newReleases';
import styles from './MarketMovers.module.css';

interface Props {
  releases: readonly NewRelease[];
  loading: boolean;
  /** Sealed products have no value to keep room for. */
  withValue: boolean;
  onPress: (setId: number) => void;
}

/**
 * Pixels counted for each tile when working out how many placeholders to draw. The real tiles
 * don't use it.
 */
const TILE_AND_GAP = 152;

/** The latest sets, and how they have done since. */
export const NewReleasesStrip = memo(function NewReleasesStrip({
  releases,
  loading,
  withValue,
  onPress,
}: Props) {
  const { t } = useTranslation();
  // Releases already at hand are shown even while `loading` is true, because the skeleton further
  // down depends on the list being empty.
  if (releases.length === 0 && !loading) return null;
  // Rounded up so that the last placeholder runs past the edge instead of leaving a gap: a window
  // 390 wide gives 374 / 152 = 2.46, so 3 tiles. The lower limit of 1 covers a width of 16 or
  // less, where the quotient is zero or negative.
  const count = Math.max(1, Math.ceil((windowSize.current.width - 16) / TILE_AND_GAP));
  return (
    <section>
      <CustomText as="h2" variant="section" numberOfLines={1} className={styles.title}>
        {t('components.market.newReleases.title')}
      </CustomText>
      {releases.length === 0 ? (
        <SkeletonGroup className={styles.releases}>
          {Array.from({ length: count }, (_, place) => (
            <div key={place} className={styles.release}>
              <SkeletonBar width="100%" height={28} />
              <div>
                <SkeletonLine className={styles.setName} />
                <SkeletonLine className={styles.setName} width="50%" />
              </div>
              <SkeletonLine className={styles.since} />
              {withValue && <SkeletonLine variant="caption" width="40%" />}
              <SkeletonLine variant="caption" width="80%" />
            </div>
          ))}
        </SkeletonGroup>
      ) : (
        <div className={styles.releases}>
          {releases.map((release) => (
            <Release key={release.set.id} release={release} onPress={() => onPress(release.set.id)} />
          ))}
        </div>
      )}
    </section>
  );
});

function Release({ release, onPress }: { release: NewRelease; onPress: () => void }) {
  const { t, currentLanguage } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { set, releaseDay, changePct, trackedFrom, valueUsd } = release;
  // Without a usable logo the span around it is still rendered, just empty.
  const logo = resolveStoredImageUrl(set.logo);
  // An empty result leaves out the value line below.
  const value = formatConvertedPrice(valueUsd, currency);
  // The values for the tile's texts, shared by the spoken label and the visible lines. `since` is
  // added just when there is a `trackedFrom`, so formatDay isn't called without a day.
  const told = {
    pct: formatPct(changePct, 1),
    date: formatDay(releaseDay, currentLanguage),
    ...(trackedFrom && { since: formatDay(trackedFrom, currentLanguage) }),
  };
  const texts = 'components.market.newReleases';
  // `trackedFrom` picks the wording in two places, which must stay in step: `tileSinceA11y` with
  // `sinceDay` when it is set, `tileA11y` with `sinceRelease` when it isn't. `data-fall` becomes
  // undefined rather than false because React would write false out as an attribute value, and a
  // selector for the bare attribute would match it. A change of 0 isn't marked as a fall.
  return (
    <Pressable
      accessibilityLabel={t(`${texts}.tile${trackedFrom ? 'Since' : ''}A11y`, { ...told, set: set.name })}
      onPress={onPress}
      className={styles.release}
    >
      <span className={styles.logo}>{logo && <CachedImage uri={logo} />}</span>
      <CustomText numberOfLines={2} className={styles.setName}>
        {set.name}
      </CustomText>
      <CustomText numberOfLines={2} className={styles.since} data-fall={changePct < 0 || undefined}>
        {t(`${texts}.since${trackedFrom ? 'Day' : 'Release'}`, told)}
      </CustomText>
      {value && (
        <CustomText variant="caption" numberOfLines={1} className={styles.subtle}>
          {value}
        </CustomText>
      )}
      <CustomText variant="caption" numberOfLines={2} className={styles.subtle}>
        {t(`${texts}.released`, told)}
      </CustomText>
    </Pressable>
  );
}
