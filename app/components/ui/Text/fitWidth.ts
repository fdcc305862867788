import { textScale } from '@platform/textScale';

/** Letters don't shrink quite evenly, and a hair too much costs the last two of them for the ellipsis. */
const SPARE = 0.98;

// One for all: the browser looks after every range at each change of the page.
let words: Range | undefined;

function widthOfWords(element: HTMLElement): number {
  words ??= element.ownerDocument.createRange();
  words.selectNodeContents(element);
  return words.getBoundingClientRect().width;
}

/** Keeps the font of a one-line text as large as its room allows; returns a function that ends it. */
export function fitWidth(element: HTMLElement, smallest: number): () => void {
  const fit = () => {
    element.style.fontSize = '';
    // Not in whole pixels: a part of one cuts the text as well.
    const part = element.getBoundingClientRect().width / widthOfWords(element);
    if (!(part > 0 && part < 0.999)) return;
    const size = parseFloat(getComputedStyle(element).fontSize);
    element.style.fontSize = `${size * Math.max(Math.min(smallest, 1 / textScale.current), part * SPARE)}px`;
  };
  const observer = new ResizeObserver(fit);
  observer.observe(element);
  const stopWatching = textScale.watch(fit);
  fit();
  return () => {
    observer.disconnect();
    stopWatching();
  };
}
