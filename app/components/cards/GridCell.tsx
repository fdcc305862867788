/*
 * Draws a card as a picture with a press layer over it and, where there are watched versions, a
 * chip. Selection, ownership and watched versions are read by card id through hooks, so they don't
 * come in as props. What the picture shows by marks is gathered into one label, which the press
 * layer speaks. In select mode the selection mark takes the place of the collection check, and the
 * chip is disabled.
 */
import { memo } from 'react';
import { useCardSelected } from '@app/lib/bulkSelect';
import { useTranslation } from '@app/lib/i18n';
import { useOwned } from '@app/lib/userData/hooks';
import { CardPicture, CollectionCheck, PictureSelection } from './CardPicture';
import styles from './cells.module.css';
import { PressLayer } from './PressLayer';
import { displayNames } from './rowView';
import { cellLabel, selectionPart } from './spoken';
import type { GridCellProps } from './types';
import { useWatchedVersions } from './useWatchedVersions';
import { watchedA11y } from './versionTexts';
import { WatchedChip } from './WatchedVersions';

/** A card as its bare picture, several to a row. */
export const GridCell = memo(function GridCell({
  rank,
  preferLocal,
  sealedLabel,
  layout,
  ...cell
}: GridCellProps) {
  const { card, isSelectMode } = cell;
  const { t } = useTranslation();
  // The hook stands before the && so that it runs on each render, whatever the mode.
  const isSelected = useCardSelected(card.id) && isSelectMode;
  const isOwned = useOwned(card.id) !== undefined;
  const watched = useWatchedVersions(card.id);

  const { primary } = displayNames(card, preferLocal);
  // A part whose condition fails is passed as a falsy value. The rank is compared with undefined,
  // so a rank of 0 would still be spoken.
  const label = cellLabel(card.number ? `${primary} #${card.number}` : primary, [
    rank !== undefined && t('components.community.rankA11y', { rank }),
    card.isSealed && sealedLabel,
    watched?.showLines && watchedA11y(t, watched),
    isOwned && t('components.cardsFlatlist.inCollection'),
    selectionPart(t, isSelectMode, isSelected),
  ]);
  return (
    <div className={styles.cell}>
      <CardPicture
        card={card}
        image={card.gridImage}
        width={layout.imageWidth}
        height={layout.imageHeight}
        text={card.number ? `${primary} ${card.number}` : primary}
        rank={rank}
        sealedLabel={sealedLabel}
      >
        {isSelectMode ? <PictureSelection isSelected={isSelected} /> : isOwned && <CollectionCheck />}
      </CardPicture>
      <PressLayer {...cell} label={label} isSelected={isSelected} />
      {watched && <WatchedChip info={watched} disabled={isSelectMode} />}
    </div>
  );
});
