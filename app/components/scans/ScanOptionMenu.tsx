/** The menus in which a scanned card gets its condition, grade and language. */
import { useEffect, useState, type ReactNode } from 'react';
import { GRADED_SOURCE_NAME, gradeA11yLabel, gradeOptionLabel } from '@app/components/cards/gradeLabels';
import { languageName, languageShort } from '@app/components/catalog/CardLanguage';
import { ConditionGuideModal, conditionNameKey } from '@app/components/catalog/Condition';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { AnchoredMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import {
  GRADING_COMPANIES,
  GRADING_SCALES,
  gradeShortLabel,
  sameGradeKey,
  type GradingCompany,
} from '@app/lib/catalog/grading';
import { availableLanguages, defaultLanguage, type LanguageList } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import { CONDITIONS, type Condition, type WatchGrade } from '@app/lib/userData/fields';
import { MenuHead, MenuOption } from './menuPieces';
import styles from './menus.module.css';

/**
 * Draws the control that opens a menu. It gets the open state and the call that opens, so the look
 * of the control stays with the caller.
 */
type Anchor = (menu: { expanded: boolean; onOpen: () => void }) => ReactNode;

/** Shorter looks at a menu don't hold the scanner up. */
const HOLD_DELAY_MS = 250;

/** Stands inside an open menu: the scanner takes nothing while the user chooses. */
function ScannerHold({ onHold }: { onHold: (hold: boolean) => void }) {
  useEffect(() => {
    // The last argument is what onHold receives when the timer fires. A menu closed after 100 ms
    // clears the timer, so true is never sent for it.
    const timer = setTimeout(onHold, HOLD_DELAY_MS, true);
    return () => {
      clearTimeout(timer);
      // Sent on each cleanup, even when the timer hasn't fired, so the receiver must accept a
      // false without a true before it. A new onHold function also causes a cleanup and starts the
      // wait again, so callers should pass one that stays the same between renders.
      onHold(false);
    };
  }, [onHold]);
  return null;
}

/**
 * What is chosen in a menu is for the card that it was opened for, although its control may show the next scanned card
 * by then.
 */
function useOpenedFor<Choice>(choice: Choice) {
  // Starts with the choice of the first render and is replaced at each opening. Later renders with
  // other props leave it alone, which is the purpose of this state.
  const [opened, setOpened] = useState(choice);
  // Wraps the caller's control instead of the menu, because the tap on the control is the moment
  // at which the choice has to be kept.
  const anchorFor =
    (anchor: Anchor): Anchor =>
    ({ expanded, onOpen }) =>
      anchor({
        expanded,
        onOpen() {
          // Stored in the same event as the opening, so the menu appears with the choice of that
          // moment. If it opens for card A and the props then move on to card B, the kept
          // callbacks are still those of A, and so a tap in the menu changes A.
          setOpened(choice);
          onOpen();
        },
      });
  // Typed as a fixed pair, so that each caller gets the right type for both parts when it takes
  // them apart.
  return [opened, anchorFor] as const;
}

/**
 * Kept as one object, so that the copy's grade, the shortcut and the callback all belong to the
 * same card.
 */
interface GradeChoice {
  /** The copy's own grade. */
  current: WatchGrade | null;
  /** The grade chosen last, for one tap. */
  shortcut: WatchGrade | null;
  onPick: (grade: WatchGrade) => void;
}

interface ConditionProps {
  anchor: Anchor;
  /** Null for a graded copy, and for several that differ. */
  selected: Condition | null;
  onSelect: (condition: Condition) => void;
  /** Without it, grades aren't offered. */
  grade?: GradeChoice;
  /** Called with true once the menu has been open for a moment, and with false when it closes. */
  onHold?: (hold: boolean) => void;
}

/**
 * The selection, the grade and the callbacks for them are kept as they were at opening. The anchor
 * and onHold stay outside of that, since the control and the scanner go on with the present state.
 */
export function ConditionMenu({ anchor, onHold, ...choice }: ConditionProps) {
  const [opened, anchorFor] = useOpenedFor(choice);
  return (
    <AnchoredMenu testID="condition-menu" anchor={anchorFor(anchor)}>
      {(close) => (
        <>
          {onHold && <ScannerHold onHold={onHold} />}
          <ConditionPages {...opened} close={close} />
        </>
      )}
    </AnchoredMenu>
  );
}

type PagesProps = Pick<ConditionProps, 'selected' | 'onSelect' | 'grade'> & { close: () => void };

function ConditionPages({ selected, onSelect, grade, close }: PagesProps) {
  const { t } = useTranslation();
  const [isGuideOpen, setGuideOpen] = useState(false);
  // Goes only from false to true here: there is no way back to the conditions, and picking a grade
  // closes the menu.
  const [showsGrades, setShowsGrades] = useState(false);
  // True if the copy already has the grade that the shortcut offers; false for an ungraded copy.
  const isShortcut = Boolean(grade?.current && sameGradeKey(grade.current, grade.shortcut));
  // The copy's grade where the shortcut doesn't show it already, so that one grade isn't marked in
  // two places. With a copy at 9 and a shortcut of 10, the entry for graded copies is marked and
  // shows the 9; with both at 10, only the shortcut is marked.
  const other = isShortcut ? null : grade?.current;
  // The shortcut and the full list of grades both end here, so either way the menu closes and the
  // grade is reported once.
  const pick = (picked: WatchGrade) => {
    close();
    grade?.onPick(picked);
  };
  return (
    <div className={styles.pages}>
      <MenuHead title={t('components.bottomSheetCards.conditionMenuTitle')}>
        <Pressable
          accessibilityLabel={t('components.condition.guide.a11y')}
          aria-description={t('components.condition.guide.hintA11y')}
          className={styles.guide}
          onPress={() => setGuideOpen(true)}
        >
          <MaterialDesignIcons name="information-outline" size={20} />
        </Pressable>
      </MenuHead>
      {CONDITIONS.map((condition) => (
        <MenuOption
          key={condition}
          code={condition}
          label={t(conditionNameKey(condition))}
          selected={condition === selected}
          onPress={() => {
            close();
            // This is the callback kept at opening, so the condition reaches the card that the
            // menu was opened for.
            onSelect(condition);
          }}
        />
      ))}
      {grade && (
        <>
          <div className={styles.divider} />
          {grade.shortcut && (
            <MenuOption
              code={gradeShortLabel(grade.shortcut)}
              label={grade.shortcut.name}
              accessibilityLabel={gradeA11yLabel(grade.shortcut)}
              selected={isShortcut}
              onPress={() => pick(grade.shortcut!)}
            />
          )}
          <MenuOption
            code={other ? gradeShortLabel(other) : ''}
            label={t('components.grading.entry.graded')}
            accessibilityLabel={[t('components.grading.entry.graded'), other && gradeA11yLabel(other)]
              .filter(Boolean)
              .join(', ')}
            hint={t('components.scanControls.gradedHint')}
            selected={Boolean(other)}
            onPress={() => setShowsGrades(true)}
          >
            <MaterialDesignIcons name="chevron-right" size={20} className={styles.icon} />
          </MenuOption>
        </>
      )}
      {grade && showsGrades && (
        <Grades
          current={grade.current}
          company={(grade.current ?? grade.shortcut)?.company ?? GRADING_COMPANIES[0]}
          onPick={pick}
        />
      )}
      <ConditionGuideModal visible={isGuideOpen} onDismiss={() => setGuideOpen(false)} />
    </div>
  );
}

interface GradesProps {
  /**
   * Serves only to mark the matching grade; null marks none.
   */
  current: WatchGrade | null;
  /** The grading company whose grades show first. */
  company: string;
  /**
   * The grade that is handed over includes the company shown at that moment.
   */
  onPick: (grade: WatchGrade) => void;
}

function Grades({ current, company: first, onPick }: GradesProps) {
  const { t } = useTranslation();
  // The prop is only the start: tapping another company changes this state and with it the scale,
  // but picks no grade yet.
  const [company, setCompany] = useState(first);
  // The company is plain text and may come from a copy's grade, so it is checked before the
  // lookup. An unknown one gives an empty scale instead of a failure, and the buttons above still
  // lead to the known companies. Asking for an own key keeps inherited names such as "toString"
  // from counting as a company.
  const scale = Object.hasOwn(GRADING_SCALES, company) ? GRADING_SCALES[company as GradingCompany] : [];
  return (
    <div className={styles.grades} data-testid="grade-menu">
      <MenuHead title={t('components.grading.entry.grade')} />
      <CustomText as="p" className={styles.note}>
        {t('components.scanControls.gradeNote', { source: GRADED_SOURCE_NAME })}
      </CustomText>
      <div role="group" aria-label={t('components.grading.filter.title')} className={styles.companies}>
        {GRADING_COMPANIES.map((code) => (
          <Pressable
            key={code}
            aria-pressed={code === company}
            className={styles.company}
            onPress={() => setCompany(code)}
          >
            {code.toUpperCase()}
          </Pressable>
        ))}
      </div>
      <div className={styles.scale}>
        {scale.map(({ number, name }) => {
          // The entries of a scale don't name their company, so it is added here. This one object
          // is labelled, compared with the copy's grade and handed over on a tap.
          const grade = { company, name, number };
          return (
            <MenuOption
              key={`${number} ${name}`}
              label={gradeOptionLabel(grade)}
              accessibilityLabel={gradeA11yLabel(grade)}
              selected={Boolean(current) && sameGradeKey(current, grade)}
              onPress={() => onPick(grade)}
            />
          );
        })}
      </div>
    </div>
  );
}

interface LanguageProps {
  anchor: Anchor;
  /**
   * The languages on offer, in the order in which they show.
   */
  options: LanguageList;
  /**
   * Not offered as such: they serve to find the language that the note on prices names.
   */
  categoryLanguages: LanguageList | null;
  /** The item, if the menu is for a single card. */
  item?: CatalogItem;
  /** Null where several differ. */
  selected: string | null;
  onSelect: (code: string) => void;
  /**
   * Called as in the condition menu: true after a moment, false on closing.
   */
  onHold?: (hold: boolean) => void;
}

export function LanguageMenu({ anchor, onHold, ...choice }: LanguageProps) {
  const { t } = useTranslation();
  // The options, the note and the callback are all taken as they were at opening, so they can't
  // mix two cards when the scanner moves on.
  const [{ options, categoryLanguages, item, selected, onSelect }, anchorFor] = useOpenedFor(choice);
  // May be null, and then the menu shows no note.
  const priced = defaultLanguage(categoryLanguages);
  // The note shows only if the priced language is among those available for the item. With "en" as
  // the priced language and only "ja" available, it is left out. The null check comes first and is
  // kept in a constant, which lets TypeScript treat the language as present wherever this is true.
  const isPriced = priced !== null && availableLanguages(item, categoryLanguages).includes(priced);
  return (
    <AnchoredMenu testID="language-menu" anchor={anchorFor(anchor)}>
      {(close) => (
        <>
          {onHold && <ScannerHold onHold={onHold} />}
          <MenuHead title={t('components.bottomSheetCards.languageMenuTitle')} />
          {isPriced && (
            <CustomText as="p" className={styles.note}>
              {t('components.bottomSheetCards.languageMenuNote', { language: languageName(t, priced) })}
            </CustomText>
          )}
          {options.map((code) => (
            <MenuOption
              key={code}
              code={languageShort(code)}
              label={languageName(t, code)}
              selected={code === selected}
              onPress={() => {
                close();
                onSelect(code);
              }}
            />
          ))}
        </>
      )}
    </AnchoredMenu>
  );
}
