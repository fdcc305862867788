/*
 * Renders the controls above the movers list: menus for the order, the price band and the kind of
 * move, and a chip that removes the chosen rarity. It holds no choices itself. Each control shows
 * its part of `choices` and reports a change through `choose`, after which the parent renders it
 * again with the new values.
 */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { PRICE_BANDS } from '@app/lib/catalog/market/moves';
import { bucketLabel } from '@app/lib/catalog/rarity';
import type { CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import type { MoversFilter } from '@app/lib/market/useMovers';
import { useAppState } from '@app/store/useAppState';
import { bandText } from './bands';
import { MOVE_TYPES, SORTS } from './choices';
import { RefineMenuChip } from './RefineMenuChip';
import styles from './MarketMovers.module.css';

interface Props {
  categoryId: CategoryId;
  choices: MoversFilter;
  /**
   * Takes just the fields that change, so each chip can report its own without knowing the others.
   */
  choose: (chosen: Partial<MoversFilter>) => void;
  /** Without a history of prices, movers can't be told apart by how they moved. */
  hasMoveHistory: boolean;
}

/** The order of the ranking and the filters that narrow it down, as chips above the list. */
export function RefineChips({ categoryId, choices, choose, hasMoveHistory }: Props) {
  const { t } = useTranslation();
  // Used for the label of the sort chip and for writing the price bands in the user's currency.
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // The neutral values are 'any' for the band, 'all' for the kind of move and null for the rarity.
  // `sort` has none, as an order is always in force.
  const { sort, band, moveType, rarity } = choices;
  // The sort chip is labelled with a sign instead of a word: % for relative change, otherwise the
  // currency symbol, or $ if the currency has none. It gets no `active` flag because it orders the
  // list without narrowing it; the band and move chips are marked once they leave their neutral
  // value. The rarity chip has no menu. It appears while a rarity is selected, is marked active
  // throughout, and sets the rarity back to null when tapped.
  return (
    <div className={styles.chips}>
      <RefineMenuChip
        testID="refine-sort"
        label={sort === 'pct' ? '%' : currency.symbol || '$'}
        options={SORTS.map((value) => ({ value, label: t(`components.market.sort.${value}`) }))}
        value={sort}
        onChange={(value) => choose({ sort: value })}
        accessibilityLabel={t('components.market.sort.a11y', {
          sort: t(`components.market.sort.${sort}`),
        })}
      />
      <RefineMenuChip
        testID="refine-band"
        label={bandText(t, band, currency)}
        options={PRICE_BANDS.map((value) => ({ value, label: bandText(t, value, currency) }))}
        value={band}
        onChange={(value) => choose({ band: value })}
        accessibilityLabel={t('components.market.band.a11y', { band: bandText(t, band, currency) })}
        active={band !== 'any'}
      />
      {hasMoveHistory && (
        <RefineMenuChip
          testID="refine-moves"
          label={t(`components.market.moveType.${moveType}`)}
          options={MOVE_TYPES.map((value) => ({
            value,
            label: t(`components.market.moveType.${value}`),
          }))}
          value={moveType}
          onChange={(value) => choose({ moveType: value })}
          accessibilityLabel={t('components.market.moveType.a11y', {
            moveType: t(`components.market.moveType.${moveType}`),
          })}
          active={moveType !== 'all'}
        />
      )}
      {rarity !== null && (
        <Pressable
          testID="rarity-clear"
          data-active
          accessibilityLabel={t('components.market.rarity.clearA11y', {
            rarity: bucketLabel(categoryId, rarity),
          })}
          onPress={() => choose({ rarity: null })}
          className={styles.chip}
        >
          <CustomText numberOfLines={1}>{bucketLabel(categoryId, rarity)}</CustomText>
          <MaterialDesignIcons name="close" size={16} />
        </Pressable>
      )}
    </div>
  );
}
