/**
 * Loads pictures in a queue while a list is scrolling, since loading one costs the page as much as drawing a whole row,
 * even from the cache. Pictures that have scrolled past before their turn are never loaded. They are decoded off
 * screen, so that the page changes only once for each.
 */
import { FrameTask } from './scheduler';

/** In milliseconds. Without another movement for this long, the page stands still. */
const STILL = 100;
/** Asking for a picture is the smaller part of what it costs. */
const WEIGHT = 6;
/** A picture takes some frames to come: those go first that will be in the middle of the screen by then. */
const FRAMES_AHEAD = 8;

/** The elements whose pictures wait to be fetched, each with the function that begins it. */
const waiting = new Map<Element, () => void>();
let movement = { time: -Infinity, offset: 0, way: 0 };
const turns = new FrameTask(beginNext, WEIGHT);

/** Whether the page is scrolling, during which pictures are fetched one at a time. */
export const isMoving = (): boolean => performance.now() - movement.time < STILL;

/** Has to be called whenever a list of pictures scrolls. */
export function noteMovement(offset: number): void {
  movement = { time: performance.now(), offset, way: isMoving() ? offset - movement.offset : 0 };
}

/**
 * Fetches the picture that will stand in this place, and tells whether it can be painted now or has failed. Returns a
 * function that ends the wait and the download.
 */
export function fetchInTurn(place: Element, address: string, onDone: (isThere: boolean) => void): () => void {
  let image: HTMLImageElement | undefined;
  waiting.set(place, () => {
    image = new Image();
    image.src = address;
    image.decode().then(
      () => image && onDone(true),
      () => image && onDone(false),
    );
  });
  turns.schedule();
  return () => {
    waiting.delete(place);
    if (image && !image.complete) image.removeAttribute('src');
    image = undefined;
  };
}

function beginNext(): void {
  const aim = innerHeight / 2 + (isMoving() ? movement.way * FRAMES_AHEAD : 0);
  let nearest: { place: Element; distance: number } | undefined;
  for (const place of waiting.keys()) {
    const distance = Math.abs(place.getBoundingClientRect().top - aim);
    if (!nearest || distance < nearest.distance) nearest = { place, distance };
  }
  if (!nearest) return;
  waiting.get(nearest.place)!();
  waiting.delete(nearest.place);
  if (waiting.size > 0) turns.schedule();
}
