/*
 * Draws the controls for the grading company, the grade and, if the caller wants it, the
 * certificate number. It keeps no state: values come in as props and each choice goes out through
 * a callback. The company decides the scale, the scale fills the menu, and placeGradeMenu works
 * out where that menu opens. A company without a known scale is still shown with its grade, but
 * the menu is disabled.
 */
import { memo } from 'react';
import { keyboard } from '@platform/keyboard';
import { safeArea } from '@platform/safeArea';
import { gradeOptionA11yLabel, gradeOptionLabel } from '@app/components/cards/gradeLabels';
import { Chip } from '@app/components/ui/Chip';
import { SelectAnchor, SelectMenu } from '@app/components/ui/SelectMenu';
import { FieldError } from '@app/components/ui/TextField';
import {
  GRADING_COMPANIES,
  GRADING_SCALES,
  type GradingCompany,
  type ScaleStep,
} from '@app/lib/catalog/grading';
import { useTranslation } from '@app/lib/i18n';
import styles from './fields.module.css';
import { EntryInput, FieldLabel, Hint } from './formFieldPieces';
import { MENU_PADDING, placeGradeMenu } from './placeGradeMenu';

interface Props {
  /** May be one that the app doesn't offer any more. */
  company: string | null;
  /**
   * Null means that no grade is chosen yet, whatever gradeNumber says.
   */
  gradeName: string | null;
  /**
   * Can be null beside a name, for a grade that has no number.
   */
  gradeNumber: number | null;
  /** Told of every press, also on the chosen company. */
  onCompany: (company: string) => void;
  /**
   * Gets the whole step, so that name and number change together and can't come from different
   * grades.
   */
  onGrade: (grade: ScaleStep) => void;
  certText?: string;
  certMaxLength?: number;
  /** Without it there is no field for a certificate. */
  onCert?: (text: string) => void;
  valueText?: string;
  error?: string | null;
}

/**
 * The own-property check matters because company can be any stored string: a plain lookup of
 * "constructor" would find an inherited member instead of a scale. Null and unknown companies give
 * an empty list.
 */
const scaleOf = (company: string | null): readonly ScaleStep[] =>
  company !== null && Object.hasOwn(GRADING_SCALES, company) ? GRADING_SCALES[company as GradingCompany] : [];

/** Two grades of a company may have the same number. */
const keyOf = ({ number, name }: ScaleStep): string => `${number} ${name}`;

/** Who graded a copy, how, and under which certificate. */
export const GradeFields = memo(function GradeFields({
  company,
  gradeName,
  gradeNumber,
  onCompany,
  onGrade,
  certText = '',
  certMaxLength,
  onCert,
  valueText,
  error = null,
}: Props) {
  const { t } = useTranslation();
  const text = (key: string) => t(`components.grading.entry.${key}`);
  // A stored company that is no longer offered is added at the end, so its chip still appears as
  // selected. The set keeps one that is offered from appearing twice, which would also give two
  // chips the same key.
  const companies = [...new Set<string>([...GRADING_COMPANIES, ...(company ? [company] : [])])];
  const options = scaleOf(company);
  const grade = gradeName === null ? null : { number: gradeNumber, name: gradeName };

  // Called by the menu with the button's rectangle and the space available. It closes over the
  // current options, as their number decides the height.
  const place = (
    anchor: DOMRect,
    { mirrored, ...room }: { width: number; height: number; mirrored: boolean },
  ) => {
    const frame = { x: anchor.x, y: anchor.y, w: anchor.width, h: anchor.height };
    const { point, origin, width, listHeight } = placeGradeMenu(
      frame,
      options.length,
      room,
      safeArea.insets,
      keyboard.height,
      mirrored,
    );
    // The list height covers the rows alone, so the padding is added to the box and split evenly
    // over its two ends. The origin is a fraction of the menu's size: x 1 and y 0 become 100% 0%,
    // and the menu grows out of its top right corner.
    return {
      left: `${point.x}px`,
      top: `${point.y}px`,
      inlineSize: `${width}px`,
      blockSize: `${listHeight + MENU_PADDING}px`,
      paddingBlock: `${MENU_PADDING / 2}px`,
      transformOrigin: `${origin.x * 100}% ${origin.y * 100}%`,
    };
  };

  // The menu hands back a key made from these same options, which is why the search for the step
  // is taken to succeed. A stored grade outside the scale matches no option, yet the button still
  // shows its label.
  return (
    <div className={styles.group}>
      <FieldLabel>{text('grader')}</FieldLabel>
      <div role="group" aria-label={text('grader')} className={styles.chips}>
        {companies.map((code) => (
          <Chip key={code} selected={code === company} onPress={() => onCompany(code)}>
            {code.toUpperCase()}
          </Chip>
        ))}
      </div>
      <div className={styles.grade}>
        <FieldLabel>{text('grade')}</FieldLabel>
        <SelectMenu
          options={options.map((option) => ({
            value: keyOf(option),
            label: gradeOptionLabel(option),
            accessibilityLabel: gradeOptionA11yLabel(option),
          }))}
          value={grade && keyOf(grade)}
          onSelect={(key) => onGrade(options.find((option) => keyOf(option) === key)!)}
          place={place}
          anchor={(menu) => (
            <SelectAnchor
              {...menu}
              disabled={options.length === 0}
              label={grade ? gradeOptionLabel(grade) : text('chooseGrade')}
              accessibilityLabel={t('components.grading.entry.gradeA11y', {
                grade: grade ? gradeOptionA11yLabel(grade) : text('chooseGrade'),
              })}
            />
          )}
        />
      </div>
      {onCert && (
        <>
          <FieldLabel>{text('certNumber')}</FieldLabel>
          <EntryInput
            label={text('certNumber')}
            value={certText}
            onChangeText={onCert}
            maxLength={certMaxLength}
            placeholder={text('certPlaceholder')}
            autoCapitalize="characters"
            autoCorrect="off"
            spellCheck={false}
          />
        </>
      )}
      {valueText && <Hint>{valueText}</Hint>}
      <FieldError message={error} />
    </div>
  );
});
