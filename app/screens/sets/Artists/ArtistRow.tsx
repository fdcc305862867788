/*
 * Draws one artist as a name followed by one tile per region, in the order of REGIONS. The row
 * looks up each region's count and whether its cards are on the device, and hands these to the
 * tile as plain values. The tile decides from them whether it is a button, a disabled placeholder
 * or an empty slot. A press goes back to the owner of the list with both artist and region.
 */
import { memo } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { ArtistEntry } from '@app/lib/catalog/browsing/artistIndex';
import { REGION_CODE, regionLabelKey } from '@app/lib/catalog/regionLabels';
import { REGIONS, type Region } from '@app/lib/catalog/regions';
import { REGION_TINT } from '@app/lib/catalog/regionTints';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useIsDark } from '@app/theme';
import styles from './Artists.module.css';

/**
 * One handler serves all tiles, so it is told which artist and region were pressed.
 */
type PressRegion = (artist: string, region: Region) => void;

interface RowProps {
  entry: ArtistEntry;
  /** The regions whose cards are on the device. */
  ready: readonly Region[];
  /**
   * Has to keep its identity between renders, or the memo of the row and of its tiles has no
   * effect.
   */
  onPressRegion: PressRegion;
}

/** An artist with a tile for each region, all in their columns. */
export const ArtistRow = memo(function ArtistRow({ entry, ready, onPressRegion }: RowProps) {
  // Tiles get a boolean instead of the ready array. When another region becomes ready, the row
  // renders again, but tiles whose own values are unchanged are skipped.
  return (
    <div className={styles.row}>
      <CustomText
        dir="auto"
        variant="bodyLarge"
        numberOfLines={1}
        minimumFontScale={0.8}
        className={styles.name}
      >
        {entry.name}
      </CustomText>
      {REGIONS.map((region) => (
        <Tile
          key={region}
          region={region}
          count={entry.counts[region] ?? 0}
          ready={ready.includes(region)}
          artist={entry.name}
          onPress={onPressRegion}
        />
      ))}
    </div>
  );
});

interface TileProps {
  region: Region;
  /**
   * Means something only when ready is true. For a region that isn't on the device it may be 0
   * without saying anything about the artist.
   */
  count: number;
  ready: boolean;
  artist: string;
  onPress: PressRegion;
}

const Tile = memo(function Tile({ region, count, ready, artist, onPress }: TileProps) {
  const { t } = useTranslation();
  const isDark = useIsDark();
  // A known zero leaves an empty slot, so that the tiles after it stay in their columns. An
  // unknown count goes on to the disabled tile with a dash. The return has to come after the hooks
  // above, as React needs them called in the same order each time.
  if (ready && count === 0) return <span className={styles.slot} />;

  const name = t(regionLabelKey(region));
  const { background, border, text } = REGION_TINT[isDark ? 'dark' : 'light'][region];
  return (
    <Pressable
      disabled={!ready}
      accessibilityLabel={
        ready
          ? t('screens:artists.tileA11y', { artist, region: name, count })
          : t('screens:artists.regionUnavailable', { region: name })
      }
      aria-description={ready ? t('screens:artists.openCardsHint') : undefined}
      className={styles.tile}
      style={ready ? { color: text, background, borderColor: border } : undefined}
      onPress={() => onPress(artist, region)}
    >
      <span className={styles.code}>{REGION_CODE[region]}</span>
      <CustomText tabular className={styles.count}>
        {ready ? formatLocaleNumber(count) : '–'}
      </CustomText>
    </Pressable>
  );
});
