import {
  useId,
  useImperativeHandle,
  useRef,
  type InputHTMLAttributes,
  type ReactNode,
  type Ref,
} from 'react';
import { classNames } from '@app/utils/classNames';
import { FieldError } from './FieldError';
import { keepsFocus } from './keepsFocus';
import styles from './TextField.module.css';
import { useOpeningFocus } from './useOpeningFocus';

export { FieldError };
export { TextArea } from './TextArea';

interface Props extends Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange' | 'placeholder'> {
  ref?: Ref<HTMLInputElement>;
  /** Stands in the field while it is empty, and on its edge otherwise. */
  label: string;
  value: string;
  onChangeText: (text: string) => void;
  /** The message about a fault of the text. It stands beneath the field. */
  error?: string;
  /** Beneath the field as well, at its far end: a counter. */
  note?: ReactNode;
  /** An icon button inside the outline, after the text. */
  button?: ReactNode;
  /** The keyboard's main key was pressed. */
  onSubmit?: () => void;
  testID?: string;
}

/**
 * A phone's keyboard goes past a field's limit for as long as a word is being put together. Half an emoji would be no
 * text that the backend takes.
 */
const cutTo = (length: number | undefined, text: string): string =>
  text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');

/** A text in one line, in an outline that carries its name. */
export function TextField({
  ref,
  label,
  value,
  onChangeText,
  error,
  note,
  button,
  onSubmit,
  testID,
  autoFocus,
  className,
  'aria-describedby': describedBy,
  ...rest
}: Props) {
  const id = useId();
  const errorId = useId();
  const input = useRef<HTMLInputElement>(null);
  useImperativeHandle(ref, () => input.current!);
  useOpeningFocus(input, autoFocus);
  return (
    <div className={classNames(styles.field, className)}>
      <div className={styles.outline}>
        <input
          id={id}
          autoComplete="off"
          data-testid={testID}
          {...rest}
          ref={input}
          placeholder=" "
          className={styles.input}
          aria-invalid={error ? true : undefined}
          aria-describedby={describedBy ? `${errorId} ${describedBy}` : errorId}
          value={value}
          onChange={(event) => onChangeText(cutTo(rest.maxLength, event.target.value))}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
            event.preventDefault();
            onSubmit?.();
          }}
        />
        <label htmlFor={id} className={styles.label}>
          {label}
        </label>
        {button && (
          <span className={styles.button} {...keepsFocus}>
            {button}
          </span>
        )}
      </div>
      <div className={styles.beneath}>
        <FieldError id={errorId} message={error} />
        {note}
      </div>
    </div>
  );
}
