/** The corner by which a widget is made larger and smaller: pulled, or moved with the arrow keys. */
import { LARGEST, SMALLEST } from './kinds';

interface Size {
  width: number;
  height: number;
}

const STEP = 10;
/** Throttles how often the app redraws a widget that is being resized. */
const PAUSE_MS = 100;

const within = (length: number) => Math.min(LARGEST, Math.max(SMALLEST, Math.round(length / STEP) * STEP));

/** Resizes the element and then reports the new size, a last time when the handle is released. */
export function resizeByHand(
  element: HTMLElement,
  size: Size,
  onResize: (isSettled: boolean) => void,
): HTMLElement {
  const handle = document.createElement('button');
  handle.type = 'button';
  handle.className = 'corner';
  let telling: ReturnType<typeof setTimeout> | undefined;

  function show() {
    element.style.width = `${size.width}px`;
    element.style.height = `${size.height}px`;
    handle.ariaLabel = `Size: ${size.width} × ${size.height}`;
    handle.title = `${size.width} × ${size.height}`;
  }
  show();

  function resize(width: number, height: number) {
    const next = { width: within(width), height: within(height) };
    if (next.width === size.width && next.height === size.height) return;
    Object.assign(size, next);
    show();
    telling ??= setTimeout(() => {
      telling = undefined;
      onResize(false);
    }, PAUSE_MS);
  }

  function settle() {
    clearTimeout(telling);
    telling = undefined;
    onResize(true);
  }

  handle.addEventListener('pointerdown', (start) => {
    const { width, height } = size;
    // The phone is drawn smaller where the window is.
    const scale = element.getBoundingClientRect().width / width;
    handle.setPointerCapture(start.pointerId);
    const pull = ({ clientX, clientY }: PointerEvent) =>
      resize(width + (clientX - start.clientX) / scale, height + (clientY - start.clientY) / scale);
    handle.addEventListener('pointermove', pull);
    handle.addEventListener(
      'lostpointercapture',
      () => {
        handle.removeEventListener('pointermove', pull);
        settle();
      },
      { once: true },
    );
  });

  handle.addEventListener('keydown', (event) => {
    const [right, down] =
      { ArrowRight: [1, 0], ArrowLeft: [-1, 0], ArrowDown: [0, 1], ArrowUp: [0, -1] }[event.key] ?? [];
    if (right === undefined || down === undefined) return;
    event.preventDefault();
    resize(size.width + right * STEP, size.height + down * STEP);
    settle();
  });
  return handle;
}
