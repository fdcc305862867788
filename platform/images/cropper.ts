/** The dialog in which the user moves, zooms and turns a picture under the frame that cuts it out. */
import { element, icon, showDialog } from '@platform/dialog';
import { followPinch, type Pinch } from '@platform/gestures';
import styles from './cropper.css?inline';
import type { WantedImage } from './index';
import { CLOSEST, covering, follow, smallestScale, type View } from './view';
import type { PickerWords } from './words';

const TURN = 'M20 12a8 8 0 1 1-2.5-5.8M20 3v4.5h-4.5';

/** In pixels of the screen, for one press of an arrow key. */
const STEP = 24;

/**
 * `move` fills the missing parts from `STILL`, so an entry names only what its key changes.
 */
const KEYS: Record<string, Partial<Pinch>> = {
  ArrowUp: { to: { x: 0, y: -STEP } },
  ArrowDown: { to: { x: 0, y: STEP } },
  ArrowLeft: { to: { x: -STEP, y: 0 } },
  ArrowRight: { to: { x: STEP, y: 0 } },
  '+': { zoom: 1.2 },
  '=': { zoom: 1.2 },
  '-': { zoom: 1 / 1.2 },
};

const STILL: Pinch = { from: { x: 0, y: 0 }, to: { x: 0, y: 0 }, zoom: 1, turn: 0 };

/**
 * Resolves when the dialog has closed, with a file only if the accept button closed it. Every
 * change of `view` goes through `show` and so through `covering`, which keeps the frame filled.
 */
export async function crop(
  picture: HTMLCanvasElement,
  wanted: WantedImage,
  words: PickerWords,
): Promise<File | undefined> {
  // `covering` raises the scale of 0 to the smallest that fills the frame: for a picture of 3000 ×
  // 2000 and a cut-out of 600 × 600, max(0.2, 0.3) = 0.3.
  let view = covering({ spot: { x: 0, y: 0 }, scale: 0, turn: 0 }, picture, wanted);
  let accepted = false;

  const frame = element('div', { className: 'frame' });
  frame.style.setProperty('--ratio', String(wanted.width / wanted.height));
  const stage = element('div', { className: 'stage', tabIndex: 0, role: 'application' }, picture, frame);
  stage.ariaLabel = words.picture;
  const zoom = element('input', { type: 'range', min: '0', max: '1', step: 'any', ariaLabel: words.zoom });

  const smallest = () => smallestScale(view.turn, picture, wanted);
  /** Pixels of the screen for one of the cut-out. */
  const onScreen = () => frame.clientWidth / wanted.width;

  const show = (next: View) => {
    view = covering(next, picture, wanted);
    const { spot, scale, turn } = view;
    // Applies from right to left: shift in pixels of the picture, then scale, then turn. `cutOut`
    // keeps the same order, or the file would differ from what was shown.
    picture.style.transform = `rotate(${turn}rad) scale(${scale * onScreen()}) translate(${-spot.x}px, ${-spot.y}px)`;
    // Logarithmic, so that equal ways on the slider zoom by equal factors: its middle stands for
    // √6 ≈ 2.45 times the smallest scale. `oninput` does the inverse.
    zoom.value = String(Math.log(scale / smallest()) / Math.log(CLOSEST));
  };
  const move = (start: View, gesture: Partial<Pinch>) => {
    const { from, to, ...rest } = { ...STILL, ...gesture };
    const size = onScreen();
    // `follow` counts in pixels of the cut-out: if 300 pixels of screen show 600 of those, a step
    // of 24 becomes 48.
    const scaled = { from: { x: from.x / size, y: from.y / size }, to: { x: to.x / size, y: to.y / size } };
    show(follow(start, { ...scaled, ...rest }));
  };

  zoom.oninput = () => show({ ...view, scale: smallest() * CLOSEST ** Number(zoom.value) });
  stage.onkeydown = (event) => {
    const gesture = KEYS[event.key];
    if (!gesture) return;
    event.preventDefault();
    move(view, gesture);
  };
  followPinch(stage, {
    wheel: true,
    begin() {
      // Kept for the whole gesture: each report is applied to this view, not to the one shown
      // last, or movements would add up repeatedly.
      const start = view;
      return (gesture) => move(start, gesture);
    },
  });
  // The frame has its size only once the dialog stands, and another when the phone is turned.
  const resized = new ResizeObserver(() => show(view));
  resized.observe(frame);

  const draw = (close: () => void) => {
    const accept = () => {
      accepted = true;
      close();
    };
    const turn = element('button', { className: 'turn', ariaLabel: words.turn }, icon(TURN));
    turn.onclick = () => move(view, { turn: Math.PI / 2 });
    return [
      element('h2', {}, words.title),
      stage,
      element('div', { className: 'tools' }, turn, zoom),
      element(
        'div',
        { className: 'answers' },
        element('button', { onclick: close }, words.cancel),
        element('button', { className: 'accept', onclick: accept }, words.done),
      ),
    ];
  };
  await showDialog({ label: words.title, styles, draw });
  resized.disconnect();
  return accepted ? cutOut(picture, view, wanted) : undefined;
}

async function cutOut(
  picture: HTMLCanvasElement,
  { spot, scale, turn }: View,
  { width, height, type }: WantedImage,
): Promise<File> {
  const canvas = element('canvas', { width, height });
  const drawing = canvas.getContext('2d')!;
  drawing.imageSmoothingQuality = 'high';
  // The last call acts on the picture first. At scale 0.3 with the spot at 0, the corner (-1500,
  // -1000) of a 3000 × 2000 picture goes to (-450, -300), then to (-150, 0) on a canvas of 600 ×
  // 600.
  drawing.translate(width / 2, height / 2);
  drawing.rotate(turn);
  drawing.scale(scale, scale);
  drawing.translate(-spot.x, -spot.y);
  drawing.drawImage(picture, -picture.width / 2, -picture.height / 2);
  // The quality of 0.9 matters for JPEG only; PNG is lossless.
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, 0.9));
  if (!blob) throw new Error(`The browser could not write a picture of ${width} × ${height}.`);
  return new File([blob], type === 'image/jpeg' ? 'photo.jpg' : 'photo.png', { type });
}
