/*
 * Draws one saved result as a row that can be pressed, held or swiped, and as one spoken sentence
 * for screen readers. The row holds no state: the list says whether a selection is under way, and
 * the same press then opens the result or ticks it. Text and speech are built side by side from
 * the entry, with short suffixes for the eye and full names for the ear. The card's item adds to
 * this once it is there.
 */
import { useMemo } from 'react';
import { languageName } from '@app/components/catalog/CardLanguage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { SwipeRow } from '@app/components/ui/SwipeRow';
import { CustomText } from '@app/components/ui/Text';
import { usePeekItem } from '@app/lib/catalog/hooks';
import { AMBER } from '@app/lib/centering/colors';
import {
  listLanguageSuffix,
  listVariantSuffix,
  shownVariantId,
  variantFullLabel,
} from '@app/lib/centering/match';
import type { CenteringEntry } from '@app/lib/centering/storage';
import { storedPicture } from '@app/lib/centering/storedPictures';
import { useTranslation } from '@app/lib/i18n';
import { getValueConvertedWithSymbol } from '@app/lib/prices/cardValues';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppState } from '@app/store/useAppState';
import { Photo } from '../Photo';
import { entryIsUncertain, faceRatioText, spokenFaceRatios } from './order';
import styles from './SavedList.module.css';

interface Props {
  entry: CenteringEntry;
  /** Counted from the oldest. */
  number: number;
  /** Null while nothing is being selected. */
  isSelected: boolean | null;
  /**
   * Opens the result, or toggles it during a selection; the list decides which.
   */
  onPress: () => void;
  /**
   * Called on a long press, which also begins a selection where there is none.
   */
  onSelect: () => void;
  onDelete: () => void;
}

export function CenteringListRow({ entry, number, isSelected, onPress, onSelect, onDelete }: Props) {
  const { t } = useTranslation();
  const { defaultVariant } = useScannerSettings();
  // Only subscribes, so that the value is converted anew when the currency changes.
  useAppState(({ loginReducer }) => loginReducer.currency);
  // At least one face must be there, since the thumbnail takes the front or else the back without
  // a further check.
  const { match, front, back } = entry;
  // The list asks for the cards of all its rows together. Until this one has come, the row simply
  // shows no value.
  const item = usePeekItem(match?.id);
  const longPress = useLongPress(onSelect);
  // A result without a match is named by its number, which does not depend on the sort order.
  const title = match?.name ?? t('screens:centering.cardN', { n: number });
  const printing = listVariantSuffix(match, item);
  const language = listLanguageSuffix(match);
  const value =
    match && item
      ? getValueConvertedWithSymbol(match.id, shownVariantId(match, item, defaultVariant) || undefined)
      : null;
  const isUncertain = entryIsUncertain(entry);
  // The assertions rest on the suffixes: a printing may only come back for a match with a variant,
  // and a language only for one with a language.
  const name = [
    title,
    printing && variantFullLabel(match!.variant!),
    language && languageName(t, match!.language!),
  ];
  // Parts that are missing are dropped before joining, so no empty pauses are spoken. Both faces
  // are always named, even one that was not measured.
  const spoken = [
    name.filter(Boolean).join(', '),
    value,
    t('screens:centering.a11y.faceRatios', {
      face: t('screens:centering.front'),
      ratios: spokenFaceRatios(t, front),
    }),
    t('screens:centering.a11y.faceRatios', {
      face: t('screens:centering.back'),
      ratios: spokenFaceRatios(t, back),
    }),
    isUncertain && t('screens:centering.uncertain'),
  ];
  return (
    <li>
      <SwipeRow
        disabled={isSelected !== null}
        onSwipe={onDelete}
        behind={(side) => (
          <span className={styles.gone} data-side={side}>
            <MaterialDesignIcons name="trash-can-outline" size={26} />
          </span>
        )}
      >
        <Pressable
          {...longPress}
          className={styles.row}
          role={isSelected === null ? undefined : 'checkbox'}
          aria-checked={isSelected ?? undefined}
          accessibilityLabel={spoken.filter(Boolean).join('. ')}
          aria-description={isSelected === null ? t('screens:centering.rowHint') : undefined}
          onPress={onPress}
        >
          {isSelected !== null && (
            <MaterialDesignIcons
              name={isSelected ? 'checkbox-marked-circle' : 'checkbox-blank-circle-outline'}
              className={isSelected ? styles.marked : undefined}
            />
          )}
          <Thumb name={(front ?? back)!.thumbPath} />
          <span className={styles.texts}>
            <span className={styles.title}>
              <CustomText numberOfLines={1}>
                {[title, printing, language].filter(Boolean).join(' · ')}
              </CustomText>
              {value && <span className={styles.value}>{value}</span>}
            </span>
            {([front, back] as const).map((face, at) => (
              <CustomText key={at} tabular className={styles.ratios}>
                <span className={styles.face}>
                  {t(at === 0 ? 'screens:centering.front' : 'screens:centering.back')}
                </span>
                {faceRatioText(face)}
              </CustomText>
            ))}
          </span>
          {isUncertain && <MaterialDesignIcons name="alert-circle-outline" size={20} color={AMBER} />}
        </Pressable>
      </SwipeRow>
    </li>
  );
}

function Thumb({ name }: { name: string }) {
  // Kept between renders, because Photo starts again with each new promise. Without a name it gets
  // null, which shows the icon.
  const picture = useMemo(() => (name ? storedPicture(name) : Promise.resolve(null)), [name]);
  return (
    <span className={styles.thumb}>
      <Photo picture={picture} />
    </span>
  );
}
