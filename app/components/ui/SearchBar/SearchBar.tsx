/*
 * Draws a controlled search field whose text belongs to its owner: typing and the clear button
 * both report through `onChangeText`, and the field shows whatever `value` comes back. Enter goes
 * through the key handler, which can hide the keyboard before it tells the owner. The clear button
 * exists only while there is text.
 */
import { useImperativeHandle, useRef, type CSSProperties, type InputHTMLAttributes, type Ref } from 'react';
import { keyboard } from '@platform/keyboard';
import { useTranslation } from '@app/lib/i18n';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { keepsFocus } from '@app/components/ui/TextField/keepsFocus';
import { useOpeningFocus } from '@app/components/ui/TextField/useOpeningFocus';
import { classNames } from '@app/utils/classNames';
import styles from './SearchBar.module.css';

/**
 * Other input attributes reach the input and can replace defaults such as `maxLength` or the label
 * taken from the placeholder. `style` and `onKeyDown` are overridden by the field's own, and
 * `className` goes to the surrounding pill.
 */
export interface SearchBarProps extends Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange'> {
  ref?: Ref<HTMLInputElement>;
  value: string;
  onChangeText: (text: string) => void;
  /** The search key was pressed. */
  onSubmit?: () => void;
  /** The search key puts the keyboard away. */
  blurOnSubmit?: boolean;
  clearAccessibilityLabel?: string;
  testID?: string;
}

/** The one field that every text search is typed into. */
export function SearchBar({
  ref,
  value,
  onChangeText,
  onSubmit,
  blurOnSubmit = true,
  clearAccessibilityLabel,
  testID,
  className,
  autoFocus,
  ...rest
}: SearchBarProps) {
  const { t } = useTranslation();
  const input = useRef<HTMLInputElement>(null);
  const clear = useRef<HTMLButtonElement>(null);
  // The clear button needs the element too, so the field keeps its own ref and hands the same
  // element to the caller.
  useImperativeHandle(ref, () => input.current!);
  useOpeningFocus(input, autoFocus);
  return (
    <div className={classNames(styles.pill, className)}>
      <MaterialDesignIcons name="magnify" size={22} className={styles.icon} />
      <input
        type="search"
        enterKeyHint="search"
        autoCapitalize="none"
        autoCorrect="off"
        autoComplete="off"
        spellCheck={false}
        maxLength={40}
        data-testid={testID}
        aria-label={rest.placeholder}
        {...rest}
        ref={input}
        className={styles.input}
        style={{ '--letters': rest.placeholder?.length ?? 1 } as CSSProperties}
        value={value}
        onChange={(event) => onChangeText(event.target.value)}
        onKeyDown={(event) => {
          // While an input method is composing, Enter confirms the word and must not submit a
          // half-typed search.
          if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
          if (blurOnSubmit) keyboard.hide();
          onSubmit?.();
        }}
      />
      {value !== '' && (
        <IconButton
          ref={clear}
          icon="close"
          size={22}
          accessibilityLabel={clearAccessibilityLabel ?? t('components.searchBar.clear')}
          {...keepsFocus}
          onPress={() => {
            // The button disappears with the text. If it has the focus, keyboard users continue in the field.
            if (clear.current!.matches(':focus')) input.current!.focus();
            onChangeText('');
          }}
          className={styles.clear}
        />
      )}
    </div>
  );
}
