/*
 * Draws one item of the grid with details. The values worked out from the cell's props go two
 * ways: into the visible parts, and into one label for the press layer. Names, picture, price and
 * change are hidden from screen readers, so a value added there is announced only if it joins the
 * label too. The tile is memoized with a shallow comparison, so it skips a render only while
 * `layout` and the other props keep their identity.
 */
import { memo } from 'react';
import { ChangePill } from '@app/components/market/ChangePill';
import { CustomText } from '@app/components/ui/Text';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { CardPicture, PictureSelection } from './CardPicture';
import { CellCopies, CellIcons, CellNames } from './CellParts';
import styles from './cells.module.css';
import { PressLayer } from './PressLayer';
import { changeA11y, changeColor } from './priceChange';
import { cellLabel, selectionPart } from './spoken';
import type { DetailTileProps } from './types';
import { useDetailedCell } from './useDetailedCell';

/** Up to so many signs an amount fits as it is, and needn't be measured while the list moves. */
const SHORT_AMOUNT = 7;
/**
 * "$999.99" has 7 signs and gets no scale, while "$1,234.56" has 9 and may shrink to 0.8. A null
 * amount gets none either.
 */
const scaleFor = (amount: string | null) => (amount && amount.length > SHORT_AMOUNT ? 0.8 : undefined);

/** An item as its picture with its price and the user's copies below, a few to a row. */
export const DetailTile = memo(function DetailTile({ layout, ...cell }: DetailTileProps) {
  const { card, isSelectMode } = cell;
  const { t } = useTranslation();
  const values = useDetailedCell(cell);
  const { isSelected, price, change, foreignQuantity, spoken } = values;

  // The copies' own text comes first; only if it is null or undefined does the plain note that the
  // item is in the collection take its place, and that only for an owned one.
  const label = cellLabel(values.name, [
    spoken.rank,
    spoken.meta,
    price,
    changeA11y(t, change),
    spoken.foreignQuantity,
    spoken.copies ?? (values.isOwned && spoken.inCollection),
    selectionPart(t, isSelectMode, isSelected),
  ]);
  // The change line is also drawn, though maybe empty, while the item is still loading. Once the
  // item is there, it needs a foreign quantity or a percentage; a change of 0 still counts, since
  // only null and undefined are ruled out. A foreign quantity replaces the change, and 0 copies
  // show as ×0.
  return (
    <div className={styles.tile} style={{ inlineSize: layout.tileWidth }}>
      <CardPicture
        card={card}
        image={card.gridImage}
        width={layout.imageWidth}
        height={layout.imageHeight}
        text={values.name}
        rank={cell.rank}
        sealedLabel={cell.sealedLabel}
      >
        {isSelectMode && <PictureSelection isSelected={isSelected} />}
      </CardPicture>
      <PressLayer {...cell} label={label} isSelected={isSelected} />
      <CellNames name={values.name} meta={values.meta} item={cell.item} />
      <div className={styles.tileFoot}>
        <CustomText
          aria-hidden
          tabular
          dir="ltr"
          numberOfLines={1}
          minimumFontScale={scaleFor(price)}
          className={styles.price}
        >
          {price}
        </CustomText>
        {!isSelectMode && <CellIcons {...cell} />}
      </div>
      {(!cell.item || foreignQuantity !== null || change?.pct != null) && (
        <div aria-hidden className={styles.tileChange}>
          {foreignQuantity !== null ? (
            <span dir="ltr">{`×${formatLocaleNumber(foreignQuantity)}`}</span>
          ) : (
            change && (
              <>
                <CustomText
                  tabular
                  dir="ltr"
                  numberOfLines={1}
                  minimumFontScale={scaleFor(change.amount)}
                  style={{ color: changeColor(change) }}
                >
                  {change.amount}
                </CustomText>
                <ChangePill pct={change.pct} />
              </>
            )
          )}
        </div>
      )}
      <CellCopies {...cell} {...values} className={styles.tileCopies} />
    </div>
  );
});
