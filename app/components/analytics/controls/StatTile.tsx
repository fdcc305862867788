/*
 * Shows one figure above its name, with an eye for hiding the value if the caller handles the
 * toggle. The spoken text is built once and given to whichever of the two layouts is used. Whether
 * the value is hidden is the caller's state.
 */
import { memo } from 'react';
import { HIDDEN_VALUE, ValueEye, ValueFade } from '@app/components/lists/CollectionStats/ValueHiding';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './controls.module.css';

/** The height of a large tile, for the placeholder in its place. */
export const HERO_TILE_HEIGHT = 76;

interface Props {
  label: string;
  /** Null without a figure. */
  value: string | null;
  /** The large one at the head of a screen. */
  hero?: boolean;
  hidden?: boolean;
  /** Offers an eye that hides the value. */
  onToggleHidden?: () => void;
}

/**
 * The memo compares props shallowly, so a toggle function created anew on each render makes the
 * tile render again.
 */
export const StatTile = memo(function StatTile({
  label,
  value,
  hero = false,
  hidden = false,
  onToggleHidden,
}: Props) {
  const { t } = useTranslation();
  // A hidden value is withheld from the spoken text as well.
  const spoken = value
    ? `${label}: ${hidden ? t('components.collectionHeader.valueHidden') : value}`
    : t('components.analytics.unavailableA11y', { label });
  const figure = (
    <CustomText tabular numberOfLines={1} minimumFontScale={0.6} className={styles.figure}>
      {value === null ? '—' : hidden ? HIDDEN_VALUE : value}
    </CustomText>
  );
  // Kept from screen readers because the spoken text already begins with the label.
  const name = (
    <CustomText aria-hidden className={styles.tileLabel}>
      {label}
    </CustomText>
  );
  if (!onToggleHidden)
    return (
      <div role="img" aria-label={spoken} className={styles.tile} data-hero={hero || undefined}>
        {figure}
        {name}
      </div>
    );
  // The role of an image would make the content a single object for screen readers, with the eye
  // inside it, so here the label goes to the faded figure.
  return (
    <div className={styles.tile} data-hero={hero || undefined}>
      <ValueFade hidden={hidden} label={spoken}>
        {figure}
      </ValueFade>
      <div className={styles.tileFoot}>
        {name}
        {value !== null && <ValueEye hidden={hidden} onToggle={onToggleHidden} />}
      </div>
    </div>
  );
});
