/*
 * Draws one catalog item as a list row: picture, name with grade, place in its set, and figures at
 * the end. The same inputs are also joined into one spoken label, so the visible content and the
 * label must be changed together. A row is in one of three states: loaded, still loading, or
 * missing for good. The state decides between name and skeleton, and between a pressable row and a
 * plain one.
 */
import { gradeA11yLabel } from '@app/components/cards/gradeLabels';
import { GradeBadge } from '@app/components/cards/GradeBadge';
import { itemRowStyles } from '@app/components/market/Movers';
import { CachedImage } from '@app/components/ui/CachedImage';
import { SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { RowBody, RowFigures } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { isSealed } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import type { WatchGrade } from '@app/lib/userData/fields';
import styles from './sections.module.css';

interface Props {
  /** Absent while it loads, and for good when it is `missing`. */
  item?: CatalogItem;
  /**
   * Counts only while there is no `item`; an item that is there wins over this flag.
   */
  missing?: boolean;
  grade?: WatchGrade | null;
  /**
   * Stands at the end of the row, with `secondaryText` in the same block. That block is left out
   * when both are empty.
   */
  valueText?: string | null;
  secondaryText?: string | null;
  detail?: string | null;
  note?: string | null;
  /** Said in place of the texts. */
  spokenValue?: string;
  onPress?: () => void;
}

/** An item in a list of any analysis. */
export function AnalyticsItemRow({
  item,
  missing = false,
  grade,
  valueText,
  secondaryText,
  detail,
  note,
  spokenValue,
  onPress,
}: Props) {
  const { t } = useTranslation();
  // Without an item, this flag alone tells a row that will never fill from one that is still
  // loading.
  const isMissing = !item && missing;
  // Stays undefined while the item loads, which is what brings up the skeleton line and the
  // loading label below.
  const name = isMissing ? t('screens:portfolioAnalytics.allocation.bucket.unknown') : item?.name;
  // A sealed product shows no number, so only its set name is left: "58 · Base Set" for a card,
  // "Base Set" for a sealed item. Empty parts drop out before the join, so no lone separator
  // appears.
  const place = item && [isSealed(item) ? null : item.number, item.setName].filter(Boolean).join(' · ');
  // `spokenValue` replaces all four texts, not just the value, while name, grade and place are
  // still said. Without it, a row with the value "€5" and the note "Rising" reads "Pikachu, 58 ·
  // Base Set, €5, Rising". The secondary text comes last here, although it is drawn beside the
  // value.
  const spoken = name
    ? [
        ...[name, grade && gradeA11yLabel(grade), place],
        ...(spokenValue ? [spokenValue] : [valueText, detail, note, secondaryText]),
      ]
        .filter(Boolean)
        .join(', ')
    : t('common.loading');
  const uri = imageUrl(item, 'thumb');
  const content = (
    <>
      <span className={itemRowStyles.thumb}>{uri && <CachedImage uri={uri} />}</span>
      <RowBody>
        <span className={itemRowStyles.texts}>
          {name ? (
            <span className={styles.nameLine}>
              <CustomText
                numberOfLines={1}
                className={itemRowStyles.name}
                data-missing={isMissing || undefined}
              >
                {name}
              </CustomText>
              {grade && (
                <span aria-hidden className={styles.badge}>
                  <GradeBadge grade={grade} />
                </span>
              )}
            </span>
          ) : (
            <SkeletonLine className={itemRowStyles.name} width="60%" />
          )}
          {place && (
            <CustomText numberOfLines={1} className={itemRowStyles.place}>
              {place}
            </CustomText>
          )}
          {detail && (
            <CustomText numberOfLines={1} className={styles.note}>
              {detail}
            </CustomText>
          )}
          {note && (
            <CustomText numberOfLines={2} className={styles.sentence}>
              {note}
            </CustomText>
          )}
        </span>
        {(valueText || secondaryText) && (
          <RowFigures>
            {valueText && (
              <CustomText tabular className={itemRowStyles.price}>
                {valueText}
              </CustomText>
            )}
            {secondaryText && (
              <CustomText tabular className={styles.note}>
                {secondaryText}
              </CustomText>
            )}
          </RowFigures>
        )}
      </RowBody>
    </>
  );
  // A missing item has nothing to open, so its row is no button and `onPress` is dropped. The
  // `img` role lets the label speak for the whole row, as the label of the pressable does. A row
  // that is still loading takes the pressable branch.
  return isMissing ? (
    <div role="img" aria-label={spoken} className={itemRowStyles.row}>
      {content}
    </div>
  ) : (
    <Pressable accessibilityLabel={spoken} className={itemRowStyles.row} onPress={onPress}>
      {content}
    </Pressable>
  );
}
