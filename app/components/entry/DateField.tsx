/*
 * Shows a day as formatted text on a button that opens a native date input laid inside it. The
 * parent holds the value: the input reports a new day through onChange, and the clear button
 * reports null. Days travel as ISO text throughout and are formatted just for display.
 */
import { useRef } from 'react';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { formatCalendarDate, localDateOfIso } from '@app/utils/calendarDates';
import styles from './fields.module.css';
import { FieldLabel } from './formFieldPieces';

interface Props {
  label: string;
  /** A day such as "2024-03-05". */
  value: string | null;
  /**
   * Null comes from the clear button alone; an input emptied in the browser is ignored.
   */
  onChange: (day: string | null) => void;
  /** The latest day that can be chosen. */
  maximumDate?: string;
  clearable?: boolean;
}

/** A day, chosen in the device's own calendar. */
export function DateField({ label, value, onChange, maximumDate, clearable = false }: Props) {
  const { t, currentLanguage } = useTranslation();
  // Browsers open a picker from code only in answer to a user's action, which the press on the
  // button provides.
  const picker = useRef<HTMLInputElement>(null);
  // Null gives the prompt to choose, which is also what screen readers hear as the date.
  const date = value === null ? t('components.dateField.choose') : formatCalendarDate(value, currentLanguage);
  // The input gets an empty value where localDateOfIso doesn't accept the day. Comparing with the
  // maximum works on plain text because year, month and day are in order and padded with zeros:
  // "2024-03-05" is greater than "2024-02-28". A later day is dropped without a call to onChange,
  // and the maximum itself is allowed.
  return (
    <div className={styles.group}>
      <FieldLabel>{label}</FieldLabel>
      <div className={styles.line}>
        <Pressable
          accessibilityLabel={t('components.dateField.a11y', { label, date })}
          className={styles.date}
          onPress={() => picker.current?.showPicker()}
        >
          <CustomText numberOfLines={1} className={value === null ? styles.hint : undefined}>
            {date}
          </CustomText>
          <input
            ref={picker}
            type="date"
            tabIndex={-1}
            aria-hidden
            className={styles.picker}
            value={value !== null && localDateOfIso(value) ? value : ''}
            max={maximumDate}
            onChange={({ target }) => {
              // Browsers let later days be typed.
              if (target.value && !(maximumDate && target.value > maximumDate)) onChange(target.value);
            }}
          />
        </Pressable>
        {clearable && value !== null && (
          <IconButton
            icon="close-circle-outline"
            size={20}
            accessibilityLabel={t('components.dateField.clearA11y', { label })}
            onPress={() => onChange(null)}
          />
        )}
      </div>
    </div>
  );
}
