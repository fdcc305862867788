/**
 * Virtualises a list: decides which rows exist, and positions them. What is in sight is drawn at once. The reserve
 * around it is drawn in the time that frames leave over: the first, fastest part of a flick lives on it, and the slower
 * rest fills it up again. A frame in which the same rows are needed renders nothing.
 */
import { flushSync } from 'react-dom';
import { FrameTask } from '@platform/spareTime';
import { windowSize } from '@platform/windowSize';
import { liveValue } from '@app/utils/liveValue';
import { RowHeights } from './RowHeights';

/** Lengths are CSS pixels. The screen is a frame or two ahead of the page, so this much is drawn whatever it costs. */
const LEAST_AHEAD = 160;
/** The full reserve, on the side that the list moves to and on the other. */
const AHEAD = 1400;
const BEHIND = 240;
/** A list that has stood still for so many milliseconds may be flicked either way, and keeps this much behind. */
const REST = 200;
const BEHIND_AT_REST = 1000;
/** A shorter way back is a trembling finger and no change of direction. */
const TURN = 40;
/** With less than this rendered ahead, rows take precedence over pictures. */
const SCARCE = 900;
/** Laying out and painting a row takes twice as long as rendering it. */
const ROW_WEIGHT = 3;

/** From the upper edge of the first row. */
interface Stretch {
  top: number;
  bottom: number;
}

interface Elements {
  scroller: HTMLElement;
  /** Whatever stands above the rows and may change its height. */
  header: HTMLElement;
  /** The element that is as high as all rows together. */
  box: HTMLElement;
}

export class RowsInSight {
  /** Becomes another object when other rows are needed, or when the list has another height. */
  readonly drawn = liveValue<Stretch>({ top: 0, bottom: windowSize.current.height });
  readonly #heights: RowHeights;
  readonly #rows = new Map<HTMLElement, number>();
  readonly #sizes = new ResizeObserver((entries) => this.#measure(entries));
  #elements: Elements | undefined;
  #headerHeight: number | undefined;
  #count = 0;
  #onSeen: ((first: number, last: number) => void) | undefined;
  #seen = '';
  /** The range in sight when the list last moved. */
  #sight = this.drawn.value;
  #goesDown = true;
  /** The farthest position in the present direction. */
  #farthest = 0;
  /** The range that is to be rendered, to the pixel. */
  #reach = this.drawn.value;
  /** The size of the reserve behind the visible rows. */
  #fullBehind = BEHIND;
  #movedAt = 0;
  #resting: ReturnType<typeof setTimeout> | undefined;
  #drawnHeight = 0;
  #nextFrame = 0;
  readonly #filling: FrameTask;

  constructor(usualHeight: number) {
    this.#heights = new RowHeights(usualHeight);
    this.#filling = new FrameTask(() => flushSync(() => this.#draw(usualHeight)), ROW_WEIGHT);
  }

  /** The rows of a stretch, and how high the whole list is. */
  rowsOf({ top, bottom }: Stretch, count: number) {
    const height = this.#heights.topOf(count);
    // If the list has become shorter than the scroll position, its end is shown.
    const first = this.#heights.rowAt(top < height ? top : height - (bottom - top), count);
    return { first, last: Math.min(this.#heights.rowAt(bottom, count), count - 1), height };
  }

  /** Follows the list until the function that it returns is called. */
  attach(elements: Elements): () => void {
    this.#elements = elements;
    // In the same frame as the movement, so that even a jump shows no hole.
    const onScroll = () => flushSync(() => this.#follow());
    elements.scroller.addEventListener('scroll', onScroll, { passive: true });
    this.#sizes.observe(elements.scroller);
    this.#sizes.observe(elements.header);
    return () => {
      elements.scroller.removeEventListener('scroll', onScroll);
      this.#sizes.unobserve(elements.scroller);
      this.#sizes.unobserve(elements.header);
      this.#elements = undefined;
      cancelAnimationFrame(this.#nextFrame);
      clearTimeout(this.#resting);
      this.#resting = undefined;
      this.#filling.cancel();
    };
  }

  /** To be told whenever the list has other rows. */
  show(count: number, onSeen: ((first: number, last: number) => void) | undefined): void {
    this.#count = count;
    this.#onSeen = onSeen;
    this.#followNextFrame();
  }

  /** Keeps a row in its place until the function that it returns is called. */
  placeRow(element: HTMLElement, row: number): () => void {
    element.style.top = `${this.#heights.topOf(row)}px`;
    this.#rows.set(element, row);
    this.#sizes.observe(element);
    return () => {
      this.#rows.delete(element);
      this.#sizes.unobserve(element);
    };
  }

  #followNextFrame(): void {
    cancelAnimationFrame(this.#nextFrame);
    this.#nextFrame = requestAnimationFrame(() => this.#follow());
  }

  #follow(): void {
    if (!this.#elements) return;
    const sight = sightOf(this.#elements);
    if (sight.top === sight.bottom) return;
    const gone = this.#goesDown ? sight.top - this.#farthest : this.#farthest - sight.top;
    if (gone < -TURN) this.#goesDown = !this.#goesDown;
    if (gone < -TURN || gone > 0) this.#farthest = sight.top;
    // Little by little: letting go of many rows at once would cost the first frame of a flick.
    this.#fullBehind = Math.max(BEHIND, this.#fullBehind - Math.abs(sight.top - this.#sight.top) / 4);
    this.#sight = sight;
    this.#draw(0);
    this.#movedAt = performance.now();
    // A new timer for each frame would cost a flick more than reading the clock.
    this.#resting ??= setTimeout(() => this.#rest(), REST);

    const { first, last } = this.rowsOf(sight, this.#count);
    if (last < first || this.#seen === `${first}:${last}`) return;
    this.#seen = `${first}:${last}`;
    this.#onSeen?.(first, last);
  }

  /** Once the list has rested for a while, fills up the reserve behind it. */
  #rest(): void {
    const left = this.#movedAt + REST - performance.now();
    this.#resting = left > 0 ? setTimeout(() => this.#rest(), left) : undefined;
    if (left > 0) return;
    this.#fullBehind = BEHIND_AT_REST;
    this.#filling.schedule();
  }

  /** Draws what is in sight, and so many more pixels of the reserve. */
  #draw(more: number): void {
    const { top, bottom } = this.#sight;
    const [above, below] = [top - this.#reach.top, this.#reach.bottom - bottom];
    const had = this.#goesDown ? { ahead: below, behind: above } : { ahead: above, behind: below };
    const ahead = clamp(had.ahead + more, LEAST_AHEAD, AHEAD);
    // The reserve behind is filled last. After a turn it shrinks only as fast as the new one ahead grows.
    const behind = clamp(
      had.behind + Math.max(0, had.ahead + more - AHEAD),
      0,
      this.#fullBehind + AHEAD - ahead,
    );
    this.#reach = this.#goesDown
      ? { top: top - behind, bottom: bottom + ahead }
      : { top: top - ahead, bottom: bottom + behind };

    const now = this.rowsOf(this.#reach, this.#count);
    const before = this.rowsOf(this.drawn.value, this.#count);
    const areMissing = now.first < before.first || now.last > before.last;
    const areOthers = now.first !== before.first || now.last !== before.last;
    // Rows that are out of reach go together with the next that come: for them alone the page would be laid out again.
    if (areMissing || (areOthers && more > 0) || now.height !== this.#drawnHeight)
      this.drawn.set(this.#reach);
    this.#drawnHeight = now.height;

    this.#filling.isUrgent = ahead < SCARCE;
    if (AHEAD - ahead >= this.#heights.usual || behind < this.#fullBehind) this.#filling.schedule();
  }

  /** Whatever grows or shrinks above the rows that are being read leaves them where they are. */
  #measure(entries: readonly ResizeObserverEntry[]): void {
    const elements = this.#elements;
    let pushed = 0;
    let hasChanged = false;
    for (const { target, contentRect } of entries) {
      const { width, height } = contentRect;
      // On a screen that isn't shown everything is 0, which says nothing.
      if (width === 0) continue;
      const row = this.#rows.get(target as HTMLElement);
      if (row === undefined) {
        hasChanged = true;
        if (target !== elements?.header) continue;
        const before = this.#headerHeight ?? height;
        this.#headerHeight = height;
        if (elements.scroller.scrollTop > before) elements.scroller.scrollTop += height - before;
      } else {
        const isAbove = this.#heights.topOf(row + 1) <= this.#sight.top + pushed;
        const grown = this.#heights.measure(row, height);
        if (isAbove) pushed += grown;
        hasChanged ||= grown !== 0;
      }
    }
    if (!hasChanged) return;
    for (const [element, row] of this.#rows) element.style.top = `${this.#heights.topOf(row)}px`;
    if (elements && pushed !== 0) {
      elements.scroller.scrollTop += pushed;
      this.#sight = moved(this.#sight, pushed);
      this.#reach = moved(this.#reach, pushed);
    }
    // Not at once: sizes that change while they are being told count as an error.
    this.#followNextFrame();
  }
}

function sightOf({ scroller, box }: Elements): Stretch {
  const { top, height } = scroller.getBoundingClientRect();
  const gone = top - box.getBoundingClientRect().top;
  return { top: gone, bottom: gone + height };
}

const moved = ({ top, bottom }: Stretch, by: number): Stretch => ({ top: top + by, bottom: bottom + by });

const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);
