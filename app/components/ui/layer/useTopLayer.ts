import {
  useLayoutEffect,
  useRef,
  type FocusEvent,
  type MouseEvent,
  type PointerEvent,
  type SyntheticEvent,
} from 'react';
import { back } from '@platform/back';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { useBackPress } from './useBackPress';

interface Wishes {
  open: boolean;
  /** The user wants to leave: by the back button, Escape or a screen reader's gesture. */
  onBack: () => void;
  /** A tap beside everything that lies on the layer. */
  onTapBeside: () => void;
  /**
   * Identifies the question that the layer asks. When it changes, the focus leaves the buttons of the former question.
   */
  question?: unknown;
}

/** The open layers, by their place. */
const layers: { dialog: HTMLDialogElement; place: number }[] = [];

/**
 * Shows a dialog above all that were opened before it, and beneath the later ones. On return to a screen they come in
 * the order of the page, while the browser puts whatever comes last on top.
 */
function show(dialog: HTMLDialogElement, place: number) {
  const { activeElement } = dialog.ownerDocument;
  dialog.showModal();
  const later = layers.filter((other) => other.place > place);
  for (const other of later) {
    other.dialog.close();
    other.dialog.showModal();
  }
  if (later.length > 0) (activeElement as HTMLElement).focus({ preventScroll: true });
  layers.splice(layers.length - later.length, 0, { dialog, place });
}

function hide(dialog: HTMLDialogElement) {
  layers.splice(
    layers.findIndex((other) => other.dialog === dialog),
    1,
  );
  dialog.close();
}

/**
 * Puts a `<dialog>` that fills the window above the page while it is open. The page answers to nothing meanwhile, and
 * to everything again from the moment it is closed, while the layer may still be fading. The focus goes back to where
 * it was.
 */
export function useTopLayer({ open, onBack, onTapBeside, question }: Wishes) {
  const ref = useRef<HTMLDialogElement>(null);
  const began = useRef(false);
  /** Whether the dialog is shown. It is not while its screen is hidden. */
  const isUp = useRef(false);
  /** Kept while the screen is hidden: whatever was opened last stays on top. */
  const place = useRef<number>(undefined);
  /** What had the focus in it when the screen was hidden. */
  const left = useRef<Element>(null);
  const press = useBackPress(onBack);

  // Runs before the dialog is shown, since that sets the focus for the first question.
  useWhenChanged(question, () => {
    if (isUp.current) ref.current!.focus();
  });

  useLayoutEffect(() => {
    const dialog = ref.current;
    if (!open || !dialog) {
      place.current = undefined;
      return;
    }
    const isBack = place.current !== undefined;
    const here = (place.current ??= back.newPlace());
    show(dialog, here);
    isUp.current = true;
    // The browser would choose the first button: readers should begin with the name, and nothing look chosen.
    if (isBack && left.current?.isConnected) (left.current as HTMLElement).focus({ preventScroll: true });
    else if (!dialog.querySelector('[autofocus]')) dialog.focus();
    const forgetBack = back.on(press, here);
    return () => {
      forgetBack();
      isUp.current = false;
      left.current = dialog.querySelector(':focus');
      hide(dialog);
    };
  }, [open, press]);

  return {
    ref,
    tabIndex: -1,
    // Some browsers send the back gesture here, and not to the page.
    onCancel(event: SyntheticEvent) {
      if (event.target !== event.currentTarget) return;
      event.preventDefault();
      onBack();
    },
    onClose(event: SyntheticEvent<HTMLDialogElement>) {
      // Closed by the browser, which doesn't always ask. Whether it stays closed is for the owner to say.
      if (event.target !== event.currentTarget || !isUp.current || event.currentTarget.open) return;
      event.currentTarget.showModal();
      onBack();
    },
    // React hands events to whoever drew the layer, and a sheet that opened it would take the focus for its own.
    onFocus(event: FocusEvent) {
      event.stopPropagation();
    },
    // A press that begins inside and slips off the edge is none beside.
    onPointerDown(event: PointerEvent) {
      began.current = event.target === event.currentTarget;
    },
    onClick(event: MouseEvent) {
      // The layer may lie within the element that opened it, which would hear the tap as well.
      event.stopPropagation();
      if (began.current && event.target === event.currentTarget) onTapBeside();
    },
  };
}
