import { useId, useImperativeHandle, useRef, type InputHTMLAttributes, type Ref } from 'react';
import { classNames } from '@app/utils/classNames';
import styles from './TextField.module.css';
import { useOpeningFocus } from './useOpeningFocus';

interface Props extends Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange' | 'placeholder'> {
  ref?: Ref<HTMLInputElement>;
  /** Stands in the field while it is empty, and on its edge otherwise. */
  label: string;
  value: string;
  onChangeText: (text: string) => void;
  /** What typed text isn't taken as it is. */
  error?: boolean;
  /** The keyboard's main key was pressed. */
  onSubmit?: () => void;
  testID?: string;
}

/** A text in one line, in an outline that carries its name. */
export function TextField({
  ref,
  label,
  value,
  onChangeText,
  error,
  onSubmit,
  testID,
  autoFocus,
  className,
  ...rest
}: Props) {
  const id = useId();
  const input = useRef<HTMLInputElement>(null);
  useImperativeHandle(ref, () => input.current!);
  useOpeningFocus(input, autoFocus);
  return (
    <div className={classNames(styles.field, className)}>
      <input
        id={id}
        autoComplete="off"
        data-testid={testID}
        {...rest}
        ref={input}
        placeholder=" "
        className={styles.input}
        aria-invalid={error || undefined}
        value={value}
        // A phone's keyboard goes past the limit for as long as a word is being put together.
        onChange={(event) => onChangeText(event.target.value.slice(0, rest.maxLength))}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
          event.preventDefault();
          onSubmit?.();
        }}
      />
      <label htmlFor={id} className={styles.label}>
        {label}
      </label>
    </div>
  );
}
