/** A finger that has rested on the chart moves along its line; one that is on its way scrolls the page. */

const REST_MS = 150;
/** Sideways, from where it rested. */
const BEGINS_AT = 3;
/** A finger that has gone this far up or down, or anywhere before it has rested, wants something else. */
const GIVES_UP_AT = 8;

interface Scrub {
  begin: () => void;
  /** Pixels from the chart's left edge. */
  move: (x: number) => void;
  end: () => void;
}

/** Returns the way out. */
export function followScrub(chart: HTMLElement, { begin, move, end }: Scrub): () => void {
  let finger: { id: number; x: number; y: number; since: number; isScrubbing: boolean } | undefined;

  const listeners = new AbortController();
  const listen = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => chart.addEventListener(type, listener, { signal: listeners.signal, passive: false });

  const leave = ({ pointerId }: PointerEvent) => {
    if (finger?.id !== pointerId) return;
    const { isScrubbing } = finger;
    finger = undefined;
    if (isScrubbing) end();
  };

  listen('pointerdown', ({ pointerId: id, clientX: x, clientY: y, timeStamp: since, isPrimary }) => {
    if (isPrimary) finger = { id, x, y, since, isScrubbing: false };
  });
  listen('pointermove', (event) => {
    if (finger?.id !== event.pointerId) return;
    // A mouse button was let go elsewhere.
    if (event.buttons === 0) return leave(event);
    if (!finger.isScrubbing) {
      const across = Math.abs(event.clientX - finger.x);
      const along = Math.abs(event.clientY - finger.y);
      const hasRested = event.timeStamp - finger.since >= REST_MS;
      if (along > GIVES_UP_AT || (!hasRested && across > GIVES_UP_AT)) return void (finger = undefined);
      if (!hasRested || across < BEGINS_AT) return;
      finger.isScrubbing = true;
      chart.setPointerCapture(event.pointerId);
      begin();
    }
    move(event.clientX - chart.getBoundingClientRect().left);
  });
  listen('pointerup', leave);
  listen('pointercancel', leave);
  // The page would scroll along.
  listen('touchmove', (event) => {
    if (finger?.isScrubbing && event.cancelable) event.preventDefault();
  });

  return () => listeners.abort();
}
