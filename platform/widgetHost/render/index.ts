/** Turns a widget's drawing into elements of the page, as the home screen shows it. */
import type { BoxPart, ClickAction, DrawingPart, TextPart } from '../drawing';

interface Options {
  /** The user's text size. */
  fontScale: number;
  click(action: ClickAction): void;
}

/** The typeface's own line height, since a widget must not inherit that of the page around it. */
const LINE_HEIGHT = 1.364;
/** Texts that shrink to their box stay readable; what then still sticks out is cut. */
const SMALLEST_FONT = 9;

const PLACES = { start: 'flex-start', center: 'center', end: 'flex-end' } as const;
/** The home screen itself runs from left to right, whichever way a text on it does. */
const SIDES = { start: 'left', center: 'center', end: 'right' } as const;

const pixels = (length?: number | 'fill') =>
  length === undefined ? '' : length === 'fill' ? '100%' : `${length}px`;

function place(element: HTMLElement, part: DrawingPart, within: BoxPart['direction']) {
  const { top = 0, right = 0, bottom = 0, left = 0 } = part.margin ?? {};
  // In a row, texts without a width of their own give way to their neighbours; nothing ever loses height.
  const givesWay = within === 'row' && part.type === 'text' && part.width === undefined;
  Object.assign(element.style, {
    boxSizing: 'border-box',
    flex: part.grows ? '1 1 0' : givesWay ? '0 1 auto' : 'none',
    width: pixels(part.width),
    height: pixels(part.height),
    minWidth: '0',
    minHeight: '0',
    margin: `${top}px ${right}px ${bottom}px ${left}px`,
    ...(within === 'column' && { maxWidth: '100%' }),
  });
}

function drawText(part: TextPart, { fontScale }: Options): HTMLElement {
  const element = document.createElement('div');
  element.textContent = part.text;
  // In a right-to-left text, punctuation and numbers then stand on the correct side.
  element.dir = 'auto';
  const { lines = 1 } = part;
  Object.assign(element.style, {
    overflow: 'hidden',
    color: part.color,
    font: `${part.bold ? 700 : 400} ${part.size * fontScale}px/${LINE_HEIGHT} Nunito, system-ui, sans-serif`,
    textAlign: SIDES[part.align ?? 'start'],
    ...(lines === 1
      ? { whiteSpace: 'nowrap', textOverflow: 'ellipsis' }
      : { display: '-webkit-box', webkitBoxOrient: 'vertical', webkitLineClamp: String(lines) }),
  });
  if (part.shrinks) element.dataset.shrinks = part.shrinks;
  return element;
}

function drawImage(source: string, radius = 0): HTMLElement {
  const image = document.createElement('img');
  image.src = source;
  image.alt = '';
  image.draggable = false;
  Object.assign(image.style, { display: 'block', objectFit: 'cover', borderRadius: `${radius}px` });
  return image;
}

/** The words that belong to a part itself, and not to something in it that can be tapped by itself. */
function wordsOf(part: DrawingPart): string[] {
  if (part.type === 'text') return [part.text];
  if (part.type !== 'box' && part.type !== 'overlap') return [];
  return part.children.filter((child) => child.type !== 'box' || !child.click).flatMap(wordsOf);
}

/** Creates a button that covers the part, but lies below nested parts with an action of their own. */
function drawTarget(part: BoxPart, action: ClickAction, { click }: Options): HTMLElement {
  const target = document.createElement('button');
  target.type = 'button';
  target.ariaLabel = wordsOf(part).join(' ');
  target.style.cssText = `position: absolute; inset: 0; margin: 0; padding: 0; border: 0; border-radius: inherit;
    background: none; cursor: pointer`;
  target.addEventListener('click', () => click(action));
  return target;
}

function drawBox(part: BoxPart, options: Options, isNamed: boolean): HTMLElement {
  const element = document.createElement('div');
  const { padding, border, radius = 0 } = part;
  Object.assign(element.style, {
    display: 'flex',
    flexDirection: part.direction,
    alignItems: PLACES[part.align ?? 'start'],
    justifyContent: PLACES[part.justify ?? 'start'],
    padding: padding ? `${padding.vertical}px ${padding.horizontal}px` : '',
    border: border ? `${border.width}px solid ${border.color}` : '',
    background: part.background ?? '',
    borderRadius: `${radius}px`,
  });
  element.append(
    ...part.children.map((child) => draw(child, options, part.direction, isNamed || Boolean(part.click))),
  );
  if (part.click) {
    Object.assign(element.style, { position: 'relative', zIndex: '1', overflow: 'hidden' });
    element.prepend(drawTarget(part, part.click, options));
  }
  return element;
}

function drawPart(part: DrawingPart, options: Options, isNamed: boolean): HTMLElement {
  switch (part.type) {
    case 'text': {
      const text = drawText(part, options);
      // The button around this text already has it as its name, so screen readers should skip the text.
      if (isNamed) text.ariaHidden = 'true';
      return text;
    }
    case 'box':
      return drawBox(part, options, isNamed);
    case 'image':
      return drawImage(part.source, part.radius);
    case 'svg':
      // As an image, so that the ids in the SVG don't conflict with others on the page.
      return drawImage(`data:image/svg+xml,${encodeURIComponent(part.svg)}`);
    case 'overlap': {
      const pile = document.createElement('div');
      pile.style.display = 'grid';
      const layers = part.children.map((child) => draw(child, options, 'column', isNamed));
      for (const layer of layers) layer.style.gridArea = '1 / 1';
      pile.append(...layers);
      return pile;
    }
  }
}

function draw(part: DrawingPart, options: Options, within: BoxPart['direction'], isNamed = false) {
  const element = drawPart(part, options, isNamed);
  place(element, part, within);
  return element;
}

function shrinkTexts(root: HTMLElement) {
  const words = document.createRange();
  for (const text of root.querySelectorAll<HTMLElement>('[data-shrinks]')) {
    const usual = parseFloat((text.dataset.usualSize ??= text.style.fontSize));
    let size = Math.min(usual, text.clientHeight / LINE_HEIGHT);
    text.style.fontSize = `${size}px`;
    words.selectNodeContents(text);
    // Letters don't shrink quite evenly, so one step may not be enough.
    for (;;) {
      const share = text.getBoundingClientRect().width / words.getBoundingClientRect().width;
      if (!(share < 1) || size <= SMALLEST_FONT) break;
      size = Math.max(SMALLEST_FONT, Math.floor(size * share * 10 - 0.5) / 10);
      text.style.fontSize = `${size}px`;
    }
    if (text.dataset.shrinks === 'down')
      text.style.paddingTop = `${Math.max(0, text.clientHeight - size * LINE_HEIGHT)}px`;
  }
}

/** Replaces whatever the element shows. */
export function showDrawing(element: HTMLElement, part: DrawingPart, options: Options): void {
  element.replaceChildren(draw(part, options, 'column'));
  const shrink = () => shrinkTexts(element);
  shrink();
  // Another typeface stands in until ours has come, and has other widths.
  void document.fonts.ready.then(shrink);
}
