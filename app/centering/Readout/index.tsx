/** The results above the picture of a measured face: the card's name, its ratios and angles, and warnings. */
import { useNavigation } from '@react-navigation/core';
import { LanguageMenu } from '@app/components/scans/ScanOptionMenu';
import { languageName, languageShort } from '@app/components/catalog/CardLanguage';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { SegmentedControl } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { useItem } from '@app/lib/catalog/hooks';
import { sameLanguage, storedLanguage } from '@app/lib/catalog/languages';
import { AMBER } from '@app/lib/centering/colors';
import { isEreaderCard } from '@app/lib/centering/ereader';
import { formatFace } from '@app/lib/centering/faces';
import { linesEqual } from '@app/lib/centering/geometry';
import { canUndo } from '@app/lib/centering/history';
import { cycleVariant, matchViewFor, shownVariantId, withLanguage } from '@app/lib/centering/match';
import { useTranslation } from '@app/lib/i18n';
import { getValueConvertedWithSymbol } from '@app/lib/prices/cardValues';
import { setStickyLanguage } from '@app/lib/scanList/defaults';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppState } from '@app/store/useAppState';
import { useAppTokens } from '@app/theme';
import { Photo } from '../Photo';
import type { ReviewController } from '../review/controller';
import { committed, type ReviewedFace } from '../review/face';
import { shownFace, shownMatch, type Review } from '../review/state';
import { FaceValues } from './FaceValues';
import styles from './Readout.module.css';

interface Props {
  /**
   * Undo, reset, confirm and swap are handed to buttons as bare functions, so they must work
   * without being called on the controller.
   */
  controller: ReviewController;
  review: Review;
  /**
   * Undo and reset are disabled meanwhile, so no line is changed that the user cannot see.
   */
  linesHidden: boolean;
  onToggleLines: () => void;
  onEditMatch: () => void;
  onDeletePhoto: () => void;
  onOpenEreader: () => void;
}

/**
 * Draws the panel and the row of actions for the face that is shown. Changes to the face or its
 * match go straight to the controller; whatever needs another view or a decision of the parent
 * stays in `ask` and is called from there. Without a shown face nothing is drawn.
 */
export function Readout({ controller, review, linesHidden, onToggleLines, ...ask }: Props) {
  const { t } = useTranslation();
  const face = shownFace(review);
  if (!face) return null;
  // Warnings and buttons rest on the committed state and so hold still during a drag; only
  // FaceValues reads the live one.
  const state = committed(face);
  const values = formatFace(state);
  const { meta } = face;
  // Compared with what was detected and not with the history: lines that were moved and then
  // brought back to their detected place leave nothing to reset, though there may still be steps
  // to undo. A changed layout counts even where the lines are equal.
  const canReset = !linesEqual(state.lines, meta.detectedLines) || state.layout !== meta.detectedLayout;
  // A back can be deleted by itself only where a front remains, so the action never leaves the
  // review without a face.
  const isBackOfTwo = meta.face === 'back' && review.front !== null;
  return (
    <>
      <section className={styles.panel} aria-label={t('screens:centering.readout')}>
        <FaceHead controller={controller} review={review} face={face} />
        <MatchRow controller={controller} review={review} onEdit={ask.onEditMatch} />
        <FaceValues face={face} />
        {values.uncertain && (
          <div className={styles.note}>
            <MaterialDesignIcons name="alert-circle-outline" size={18} color={AMBER} />
            <span className={styles.noteText}>{t('screens:centering.amberHint')}</span>
            <Pressable className={styles.confirm} onPress={controller.confirmAll}>
              <MaterialDesignIcons name="check-all" size={16} />
              {t('screens:centering.confirmAll')}
            </Pressable>
          </div>
        )}
        <NotBackNote controller={controller} review={review} face={face} />
        <EreaderNote review={review} face={face} onOpen={ask.onOpenEreader} />
      </section>
      <div className={styles.actions}>
        <Action
          icon="undo"
          label={t('screens:centering.undo')}
          disabled={linesHidden || !canUndo(face.history)}
          onPress={controller.undo}
        />
        <Action
          icon="restore"
          label={t('screens:centering.resetLines')}
          disabled={linesHidden || !canReset}
          onPress={controller.resetLines}
        />
        {isBackOfTwo && (
          <Action
            icon="trash-can-outline"
            label={t('screens:centering.deletePhoto')}
            onPress={ask.onDeletePhoto}
          />
        )}
        <Action
          icon={linesHidden ? 'eye-off-outline' : 'eye-outline'}
          label={t(linesHidden ? 'screens:centering.showLines' : 'screens:centering.hideLines')}
          onPress={onToggleLines}
        />
      </div>
    </>
  );
}

interface ActionProps {
  icon: GlyphName;
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

/**
 * The label is only spoken, as the button itself shows just the icon.
 */
const Action = ({ label, ...rest }: ActionProps) => (
  <IconButton {...rest} size={22} accessibilityLabel={label} className={styles.action} />
);

interface FaceProps {
  controller: ReviewController;
  review: Review;
  /**
   * The face from shownFace. FaceHead compares it by identity with the front of the review, so it
   * must be that very object and not a copy.
   */
  face: ReviewedFace;
}

/** Front and back where there are both; otherwise which back it is. */
function FaceHead({ controller, review, face }: FaceProps) {
  const { t } = useTranslation();
  const { primary, onPrimary } = useAppTokens();
  const { front, back } = review;
  // The separator is part of the result, so it can be added to any label and leaves no trace where
  // the design is not known.
  const designOf = (shown: ReviewedFace | null) =>
    shown?.meta.design ? ` · ${t(`screens:centering.designs.${shown.meta.design}`)}` : '';
  // Stays empty without a known design, so a single face of unknown design gets no heading at all.
  const design = face.meta.design && (
    <CustomText numberOfLines={1} className={styles.face}>
      {t(`screens:centering.${face.meta.face}`) + designOf(face)}
    </CustomText>
  );
  // The switch needs two faces to choose between. With one, the line with its design is the whole
  // heading.
  if (!front || !back) return design;
  return (
    <>
      <div className={styles.head}>
        <SegmentedControl
          segments={[
            { key: 'front', label: t('screens:centering.front') },
            {
              key: 'back',
              label: t('screens:centering.back'),
              accessibilityLabel: t('screens:centering.back') + designOf(back),
            },
          ]}
          selectedIndex={face === front ? 0 : 1}
          onSelect={(index) => controller.select(index === 0 ? 'front' : 'back')}
          widths="fill"
          fill={primary}
          onFill={onPrimary}
          accessibilityLabel={t('screens:centering.faces')}
          className={styles.switch}
        />
        {/* Hidden from screen readers: the switch beside the pictures does the same. */}
        <div className={styles.thumbs} aria-hidden>
          {[front, back].map(({ picture, meta }) => (
            <Pressable
              key={meta.face}
              tabIndex={-1}
              className={styles.thumb}
              style={{ aspectRatio: meta.imageW / meta.imageH }}
              data-shown={meta.face === face.meta.face || undefined}
              onPress={() => controller.select(meta.face)}
            >
              <Photo picture={picture} />
            </Pressable>
          ))}
        </div>
      </div>
      {design}
    </>
  );
}

/**
 * Shows which card the result belongs to, with its language, value and variant. Language and
 * variant are changed by building a new match from the present one and giving it to the
 * controller; the row keeps no state of its own for them.
 */
function MatchRow({
  controller,
  review,
  onEdit,
}: {
  controller: ReviewController;
  review: Review;
  onEdit: () => void;
}) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { defaultVariant } = useScannerSettings();
  // Called for its subscription alone. The value below comes from a plain function that is not
  // told the currency, so without this the row would keep the old amount after a change of
  // currency.
  useAppState(({ loginReducer }) => loginReducer.currency);
  const match = shownMatch(review);
  // The item can be missing although there is a match. The name then still comes from the match,
  // but it opens no card, and the language menu and the value are left out.
  const { item } = useItem(match?.id ?? null);
  // Empty without a match, hence the optional access below and the text for no match in place of a
  // name.
  const view = match && matchViewFor(match, item, defaultVariant);
  // A blank variant id is passed on as undefined, so the price is asked for without a variant. No
  // value is shown before the item is there, since the variant is worked out from it.
  const value =
    match && item
      ? getValueConvertedWithSymbol(match.id, shownVariantId(match, item, defaultVariant) || undefined)
      : null;
  // While the review is being saved, the match must stay as it is: picking, language and variant
  // are all closed, and so is the way to the card's own page.
  const isLocked = review.isSaving;
  const name = (
    <>
      <CustomText numberOfLines={1} className={styles.name}>
        {view?.name ?? t('screens:centering.match.none')}
      </CustomText>
      {view?.setLine && (
        <CustomText numberOfLines={1} className={styles.set}>
          {view.setLine}
        </CustomText>
      )}
    </>
  );
  return (
    <div className={styles.match}>
      <IconButton
        icon="pencil-outline"
        size={20}
        disabled={isLocked}
        accessibilityLabel={t(match ? 'screens:centering.match.change' : 'screens:centering.match.pick')}
        onPress={onEdit}
      />
      {item ? (
        <Pressable
          className={styles.card}
          aria-description={t('screens:centering.match.openCard')}
          disabled={isLocked}
          onPress={() => navigate('Card', { itemId: match!.id })}
        >
          {name}
        </Pressable>
      ) : (
        <div className={styles.card}>{name}</div>
      )}
      {view?.languageCode && item && (
        <LanguageMenu
          options={view.languages}
          categoryLanguages={categoryLanguages(item.categoryId)}
          item={item}
          selected={view.languageCode}
          onSelect={(code) => {
            // The menu's code is first turned into the form that is stored for this category, so
            // the comparison and the new match both use that form.
            const stored = storedLanguage(categoryLanguages(item.categoryId), code);
            // Picking the language already set makes no new match, and so no needless change to
            // the review.
            if (!sameLanguage(stored, match!.language)) controller.choose(withLanguage(match!, stored));
            // Remembered for the category in either case, so picking the shown language again is
            // enough to make it the sticky one.
            setStickyLanguage(item.categoryId, stored);
          }}
          anchor={({ expanded, onOpen }) => (
            <Pressable
              className={styles.pill}
              disabled={isLocked || view.languages.length < 2}
              aria-expanded={expanded}
              aria-description={view.languages.length > 1 ? t('a11y.doubleTapToChange') : undefined}
              accessibilityLabel={t('components.bottomSheetCards.languagePillA11y', {
                language: languageName(t, view.languageCode!),
              })}
              onPress={onOpen}
            >
              {languageShort(view.languageCode!)}
            </Pressable>
          )}
        />
      )}
      {(value || view?.variantShort) && (
        <div className={styles.worth}>
          {value && <CustomText className={styles.value}>{value}</CustomText>}
          {view?.variantShort && (
            <Pressable
              className={styles.pill}
              disabled={isLocked || !view.canCycleVariant}
              accessibilityLabel={t('a11y.variant', { variant: view.variantLabel })}
              aria-description={view.canCycleVariant ? t('a11y.doubleTapToChange') : undefined}
              onPress={() => controller.choose(cycleVariant(match!, item, defaultVariant))}
            >
              {view.variantShort}
            </Pressable>
          )}
        </div>
      )}
    </div>
  );
}

/** The second face shows no back that is known; maybe it is the front. */
function NotBackNote({ controller, review, face }: FaceProps) {
  const { t } = useTranslation();
  // Silent for a front, for a face that comes from a saved result, and for a back whose design was
  // recognised. What remains is a newly measured back without a design.
  if (face.meta.face !== 'back' || face.source.kind === 'saved' || face.meta.design) return null;
  // The swap needs the place of the front to be free and nothing in `open`. Otherwise the warning
  // stands without a button.
  const canSwap = !review.front && !review.open;
  return (
    <div className={styles.note}>
      <MaterialDesignIcons name="alert-circle-outline" size={18} color={AMBER} />
      <span className={styles.noteText}>{t('screens:centering.notBackWarning')}</span>
      {canSwap && (
        <Pressable className={styles.swap} onPress={controller.swapToFront}>
          {t('screens:centering.swapToFront')}
        </Pressable>
      )}
    </div>
  );
}

/** For cards whose borders belong together across the corners. */
function EreaderNote({ review, face, onOpen }: Omit<FaceProps, 'controller'> & { onOpen: () => void }) {
  // Has two uses: it says that the e-reader layout is in force, or offers it where the lines hint
  // at it. Both open the same dialog through `onOpen`, and only the words differ.
  const { t } = useTranslation();
  const match = shownMatch(review);
  // May still be missing; isEreaderCard gets it through a function and decides with what there is.
  const { item } = useItem(match?.id ?? null);
  const isEreader = committed(face).layout === 'ereader';
  // Offered only for a front that was not detected as e-reader and whose card is not known as one.
  // If it was detected so and the user has since chosen another layout, neither note nor offer
  // appears, and the choice is left alone.
  const isOffered =
    face.meta.face === 'front' &&
    face.meta.detectedLayout !== 'ereader' &&
    !isEreaderCard(match?.id, () => item) &&
    face.history.some((state) => formatFace(state).ereaderShaped);
  if (!isEreader && !isOffered) return null;
  return (
    <Pressable
      className={styles.note}
      aria-description={t(
        isEreader ? 'screens:centering.ereaderNoteHint' : 'screens:centering.ereaderOfferHint',
      )}
      onPress={onOpen}
    >
      <MaterialDesignIcons name="dots-grid" size={18} />
      <span className={styles.noteText}>
        {t(isEreader ? 'screens:centering.ereaderNote' : 'screens:centering.ereaderOffer')}
      </span>
      <MaterialDesignIcons name="chevron-right" size={18} />
    </Pressable>
  );
}
