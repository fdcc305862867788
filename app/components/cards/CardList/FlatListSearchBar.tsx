/*
 * A search field that opens from an icon button and closes back into it. One spring value between
 * 0 and 1 drives both its width and its opacity. Typed text goes to the parent on each change, and
 * closing clears it. The parent hears of opening at once but of closing only when the spring has
 * come to rest, so that it can keep the room free until then.
 */
import { useRef, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { useBack } from '@app/components/ui/layer';
import { springValue } from '@app/components/ui/motion';
import { useTranslation } from '@app/lib/i18n';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import styles from './FlatListSearchBar.module.css';

const SPRING = { stiffness: 400, damping: 30, clamp: true };

interface Props {
  /** Receives the text as typed, and nothing once the field closes. */
  setSearchQuery?: (text: string) => void;
  size?: number;
  /** True at once, false when the field has gone. */
  onOpenChange?: (open: boolean) => void;
  onFocusChange?: (focused: boolean) => void;
  placeholder?: string;
}

/** A magnifier that grows into a search field, as long as there is something in it or somebody types. */
export function FlatListSearchBar({
  setSearchQuery,
  size = 24,
  onOpenChange,
  onFocusChange,
  placeholder,
}: Props) {
  const { t } = useTranslation();
  const hint = placeholder ?? t('components.flatlistSearchBar.placeholder');
  const [open, setOpen] = useState(false);
  const [text, setText] = useState('');
  // Made once and kept for the life of the component. The spring draws straight onto the element,
  // so its frames need no render.
  const [progress] = useState(() => springValue(0));
  const input = useRef<HTMLInputElement>(null);
  // A ref rather than state, because a second call can come before the next render. Pressing the
  // close button on an empty field, for example, can blur the input first, and both events ask to
  // close.
  const closing = useRef(false);

  const type = (typed: string) => {
    setSearchQuery?.(typed);
    setText(typed);
  };
  const begin = () => {
    setOpen(true);
    onOpenChange?.(true);
    void progress.springTo(1, SPRING);
  };
  // The text is cleared before the movement, so the full list is back while the field still
  // shrinks. The open state is dropped only after it, or the magnifier would appear beside a field
  // that is still visible.
  const close = async () => {
    if (closing.current) return;
    closing.current = true;
    keyboard.hide();
    type('');
    await progress.springTo(0, SPRING);
    closing.current = false;
    setOpen(false);
    onOpenChange?.(false);
  };
  useBack(open, () => void close());

  // While the touch that opened it still counts, or phones keep their keyboard back.
  useWhenChanged(open, () => open && input.current?.focus({ preventScroll: true }));

  return (
    <>
      <div
        ref={(element) =>
          progress.draw(element!, (value) => ({ flexGrow: String(value), opacity: String(value) }))
        }
        className={styles.field}
        inert={!open}
      >
        <MaterialDesignIcons name="magnify" size={20} className={styles.mark} />
        <input
          ref={input}
          type="text"
          inputMode="search"
          enterKeyHint="search"
          autoCapitalize="none"
          autoCorrect="off"
          autoComplete="off"
          spellCheck={false}
          maxLength={30}
          placeholder={hint}
          aria-label={hint}
          className={styles.input}
          value={text}
          onChange={(event) => type(event.target.value)}
          onKeyDown={(event) => {
            // Enter during composition confirms a candidate of the input method and must not end
            // the search.
            if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
            // With text in the field, Enter only puts the keyboard away and the search stays in
            // force. An empty field has nothing to keep and closes, as it does on blur.
            if (text === '') void close();
            else keyboard.hide();
          }}
          onFocus={() => onFocusChange?.(true)}
          onBlur={() => {
            onFocusChange?.(false);
            if (text === '') void close();
          }}
        />
        <IconButton
          icon="window-close"
          size={20}
          accessibilityLabel={t('components.flatlistSearchBar.closeA11y')}
          onPress={() => void close()}
          className={styles.close}
        />
      </div>
      {!open && (
        <IconButton
          icon="magnify"
          size={size}
          accessibilityLabel={t('components.flatlistSearchBar.openA11y')}
          onPress={begin}
        />
      )}
    </>
  );
}
