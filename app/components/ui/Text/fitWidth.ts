import { textScale } from '@platform/textScale';

/** Letters don't shrink quite evenly, and a hair too much costs the last two of them for the ellipsis. */
const SPARE = 0.98;

/** In pixels: browsers lay out in whole multiples of it. */
const SMALLEST_LENGTH = 1 / 64;

// All texts share one range, since the browser updates every existing one at each change of the page.
let words: Range | undefined;

function widthOfWords(element: HTMLElement): number {
  words ??= element.ownerDocument.createRange();
  words.selectNodeContents(element);
  return words.getBoundingClientRect().width;
}

interface Fit {
  /** The part of its size at which the text has room. */
  part: number;
  /** In pixels, as its styles say. */
  size: number;
  /** As wide as the whole text, for a box that would shrink along with it, and leave the text as little room as before. */
  box: string;
}

/** The texts of each `[data-same-size]`, which are all as small as the longest of them has to be. */
const groups = new WeakMap<Element, Map<HTMLElement, Fit>>();

function draw(texts: Map<HTMLElement, Fit>) {
  const part = Math.min(...Array.from(texts.values(), (fit) => fit.part));
  for (const [{ style }, { size, box }] of texts) {
    style.fontSize = part < 1 ? `${size * part}px` : '';
    style.inlineSize = part < 1 ? box : '';
  }
}

/**
 * Keeps the font of a one-line text as large as its room allows, and marks the text where even the smallest font is too
 * large; returns a function that ends it.
 */
export function fitWidth(element: HTMLElement, smallest: number): () => void {
  const group = element.closest('[data-same-size]') ?? element;
  const texts = groups.get(group) ?? new Map<HTMLElement, Fit>();
  groups.set(group, texts);

  const fit = () => {
    element.style.fontSize = '';
    element.style.inlineSize = '';
    element.removeAttribute('data-too-long');
    // Not in whole pixels: a part of one cuts the text as well.
    const room = element.getBoundingClientRect().width;
    const width = widthOfWords(element);
    const isLong = room > 0 && width - room > SMALLEST_LENGTH;
    const least = Math.min(smallest, 1 / textScale.current);
    const fitting = isLong ? (room / width) * SPARE : 1;
    element.toggleAttribute('data-too-long', fitting < least);
    texts.set(element, {
      part: Math.max(least, fitting),
      size: parseFloat(getComputedStyle(element).fontSize),
      // Rounded up, since browsers may round down, and then cut the text.
      box: room <= width + 1 ? `${Math.ceil(width)}px` : '',
    });
    draw(texts);
  };
  const observer = new ResizeObserver(fit);
  observer.observe(element);
  const stopWatching = textScale.watch(fit);
  fit();
  return () => {
    observer.disconnect();
    stopWatching();
    texts.delete(element);
  };
}
