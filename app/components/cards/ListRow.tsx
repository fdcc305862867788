/*
 * Lays out one item as a wide row: picture, names, price figures, icons and the user's copies.
 * useDetailedCell works out the values once, and they feed the spoken label, the visible figures
 * and CellCopies alike. The figures are hidden from screen readers, so the label handed to
 * PressLayer has to carry them. In select mode passive icons and a selection mark replace
 * CellIcons.
 */
import { memo } from 'react';
import { CELL_ICON, LIST_THUMB } from '@app/components/cards/CardList/cardGridLayout';
import { RowBody, RowFigures } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { CardPicture, SelectionMark } from './CardPicture';
import { CellCopies, CellIcons, CellNames } from './CellParts';
import styles from './cells.module.css';
import { CollectionIconBasic } from './icons/CollectionIcon';
import { PressLayer } from './PressLayer';
import { changeA11y, changeColor, changeText } from './priceChange';
import { cellLabel, selectionPart } from './spoken';
import type { ListRowProps } from './types';
import { useDetailedCell } from './useDetailedCell';

/** An item in a row of its own, with its price and the user's copies. */
export const ListRow = memo(function ListRow(cell: ListRowProps) {
  const { card, foreign, isSelectMode } = cell;
  const { t } = useTranslation();
  // Spread into CellCopies after the cell's props, so where both have a name, the one from here
  // wins.
  const values = useDetailedCell(cell);
  const { isSelected, price, foreignQuantity, spoken } = values;
  // Without a price a change would stand in its place, and be taken for one.
  const change = price === null ? null : values.change;
  // Empty text leaves the change out of the figures. The colour and the spoken form are taken from
  // the same change, so the three agree.
  const moved = changeText(change);

  // The order here is the order of reading. The price and the foreign quantity need their place in
  // it, because their visible forms are aria-hidden. Being in the collection is spoken just for
  // foreign rows with an owned card.
  const label = cellLabel(values.name, [
    spoken.rank,
    spoken.meta,
    price,
    changeA11y(t, change),
    spoken.foreignQuantity,
    foreign && values.isOwned && spoken.inCollection,
    spoken.copies,
    selectionPart(t, isSelectMode, isSelected),
  ]);
  // False becomes undefined so that React leaves the attribute out; data-selected="false" would
  // still match a selector for its presence. The figures appear if either the price or the foreign
  // quantity is there, and a quantity of 0 counts as there.
  return (
    <div className={styles.row} data-selected={isSelected || undefined}>
      <CardPicture card={card} image={card.thumbImage} {...LIST_THUMB} rank={cell.rank} compact />
      <PressLayer {...cell} label={label} isSelected={isSelected} />
      <div className={styles.rowBody}>
        <RowBody className={styles.rowHead}>
          <CellNames name={values.name} nameLines={2} meta={values.meta} item={cell.item} />
          {(price !== null || foreignQuantity !== null) && (
            <RowFigures aria-hidden className={styles.prices}>
              <CustomText tabular dir="ltr" className={styles.price}>
                {price}
              </CustomText>
              {foreignQuantity !== null && <span dir="ltr">{`×${formatLocaleNumber(foreignQuantity)}`}</span>}
              {moved && (
                <CustomText
                  tabular
                  dir="ltr"
                  className={styles.change}
                  style={{ color: changeColor(change) }}
                >
                  {moved}
                </CustomText>
              )}
            </RowFigures>
          )}
          {isSelectMode ? (
            <div aria-hidden className={styles.icons}>
              <CollectionIconBasic cardId={card.id} size={CELL_ICON} noBackground quiet />
              <SelectionMark isSelected={isSelected} size={CELL_ICON} />
            </div>
          ) : (
            <CellIcons {...cell} />
          )}
        </RowBody>
        <CellCopies {...cell} {...values} />
      </div>
    </div>
  );
});
