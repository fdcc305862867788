/*
 * Draws a multi-line field whose text the caller holds: each edit goes out through `onChangeText`,
 * and two generated ids tie the label and the error line to the textarea.
 */
import { useId, type Ref, type TextareaHTMLAttributes } from 'react';
import { FieldError } from './FieldError';
import styles from './TextField.module.css';

/**
 * Whatever else is passed, `ref` included, is spread on the textarea before the fixed attributes,
 * so a caller's `id`, `className` or `aria-describedby` gives way to the ones set here.
 */
interface Props extends Omit<
  TextareaHTMLAttributes<HTMLTextAreaElement>,
  'value' | 'onChange' | 'placeholder'
> {
  ref?: Ref<HTMLTextAreaElement>;
  /** Stands on the field's edge. */
  label: string;
  value: string;
  onChangeText: (text: string) => void;
  error?: string;
}

/** A text of several lines, in the outline of the other fields. */
export function TextArea({ label, value, onChangeText, error, ...rest }: Props) {
  const id = useId();
  const errorId = useId();
  return (
    <div className={styles.field}>
      <div className={styles.outline}>
        <textarea
          {...rest}
          id={id}
          className={styles.input}
          aria-invalid={error ? true : undefined}
          aria-describedby={errorId}
          value={value}
          onChange={(event) => onChangeText(event.target.value)}
        />
        <label htmlFor={id} className={styles.label}>
          {label}
        </label>
      </div>
      <div className={styles.beneath}>
        <FieldError id={errorId} message={error} />
      </div>
    </div>
  );
}
