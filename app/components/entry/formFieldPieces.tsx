/** The building blocks of an entry's fields. */
import type { InputHTMLAttributes, Ref } from 'react';
import { CustomText } from '@app/components/ui/Text';
import { classNames } from '@app/utils/classNames';
import styles from './fields.module.css';

/** Hidden from screen readers, since the field has a label of its own for them. */
export const FieldLabel = ({ children, className }: { children: string; className?: string }) => (
  <CustomText variant="label" numberOfLines={2} aria-hidden className={classNames(styles.label, className)}>
    {children}
  </CustomText>
);

export const Hint = ({ children }: { children: string }) => (
  <CustomText as="p" variant="bodySmall" className={styles.hint}>
    {children}
  </CustomText>
);

export const withError = (label: string, error: string | null): string =>
  error ? `${label}, ${error}` : label;

interface EntryInputProps extends Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange'> {
  ref?: Ref<HTMLInputElement>;
  /** Names the field for screen readers. It is not shown. */
  label: string;
  value: string;
  onChangeText: (text: string) => void;
  error?: string | null;
  testID?: string;
}

/** A line of text whose name stands elsewhere. */
export const EntryInput = ({
  label,
  onChangeText,
  error = null,
  testID,
  className,
  ...rest
}: EntryInputProps) => (
  <input
    autoComplete="off"
    enterKeyHint="done"
    {...rest}
    aria-label={withError(label, error)}
    aria-invalid={error ? true : undefined}
    data-testid={testID}
    className={classNames(styles.input, className)}
    onChange={(event) => onChangeText(event.target.value)}
    onKeyDown={(event) => {
      if (event.key === 'Enter' && !event.nativeEvent.isComposing) event.currentTarget.blur();
    }}
  />
);
