/*
 * A slider with two thumbs that works by finger, mouse and keyboard. A press on the row records a
 * touch; moving it far enough turns it into a drag, and letting go earlier on the bare track makes
 * it a tap. All ways of moving end in change, which updates the stops ref and tells the owner.
 * Positions are drawn by spring values outside React, and the layout effect brings them in line
 * with the props when no drag is under way.
 */
import {
  useLayoutEffect,
  useRef,
  useState,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
} from 'react';
import { springValue, type Spring } from '@app/components/ui/motion';
import { useTranslation } from '@app/lib/i18n';
import { drivenEnd, moveEnd, tapTrack, type End, type Stops } from './slider';
import styles from './ValueRangeSlider.module.css';

interface Props {
  stopCount: number;
  /** The stops of the two thumbs. */
  lo: number;
  hi: number;
  onChange: (lo: number, hi: number) => void;
  /** The label of a stop for screen readers. */
  labelFor: (stop: number) => string;
}

/**
 * GLIDE carries a thumb to its stop, PRESS the halo and knob under a finger.
 */
const GLIDE: Spring = { damping: 22, stiffness: 320, mass: 0.6 };
const PRESS: Spring = { damping: 18, stiffness: 420, mass: 0.5 };

/** A finger that goes less far taps. */
const SLOP = 8;
/** A finger that has moved this far up or down scrolls the sheet. */
const SCROLLS = 12;

const ENDS = ['lo', 'hi'] as const;
const LABELS = {
  lo: 'components.filterCardsModal.valueMinA11y',
  hi: 'components.filterCardsModal.valueMaxA11y',
};

/** Along the line of reading, in parts of the track. */
const along = (part: number) => ({ transform: `translateX(calc(${part * 100}% * var(--way)))` });

/** Outside React: thumbs and track are drawn by these while a finger moves them. */
function createThumb(end: End) {
  // A part of the track from 0 to 1, not a stop index. The thumbs start at opposite ends until the
  // first layout effect places them.
  const place = springValue(end === 'lo' ? 0 : 1);
  const press = springValue(0);
  return {
    place,
    press,
    drawPlace: (element: HTMLElement) => place.draw(element, along),
    // The bars cover what lies outside the range. With the low thumb at 0.25 its bar shifts by
    // -75% of its own width; with the high thumb at 0.75 its bar shifts by 75%.
    drawRest: (element: HTMLElement) => place.draw(element, (part) => along(end === 'lo' ? part - 1 : part)),
    drawHalo: (element: HTMLElement) => press.draw(element, (amount) => ({ opacity: `${0.18 * amount}` })),
    drawKnob: (element: HTMLElement) =>
      press.draw(element, (amount) => ({ transform: `scale(${1 + 0.15 * amount})` })),
  };
}

interface Touch {
  id: number;
  x: number;
  y: number;
  /** The thumb under the finger; the track without one. */
  end?: End;
  /** Where that thumb was when the finger began to move it. */
  from?: number;
}

/** Two thumbs over evenly spaced stops. Only a thumb that reaches another stop tells its owner. */
export function ValueRangeSlider({ stopCount, lo, hi, onChange, labelFor }: Props) {
  const { t } = useTranslation();
  // The index of the last stop, kept at 0 when there are no stops.
  const last = Math.max(0, stopCount - 1);
  const track = useRef<HTMLDivElement>(null);
  // A ref, since the handlers need the newest value at once and no render depends on it.
  const touch = useRef<Touch>(undefined);
  // Created once. The draw functions must stay the same, as Drawn subscribes anew whenever it gets
  // another one.
  const [thumbs] = useState(() => ({ lo: createThumb('lo'), hi: createThumb('hi') }));

  // Updated optimistically, so that a second change builds on the first before the owner has rendered.
  const stops = useRef<Stops>({ lo, hi });
  // Stop 3 with last at 12 lies at 0.25. A single stop lies at 0, which avoids dividing by zero.
  const placeOf = (end: End) => (last === 0 ? 0 : stops.current[end] / last);
  const isDrawn = useRef(false);
  useLayoutEffect(() => {
    // During a drag the finger owns the position; without this return, each stop reported to the
    // owner would come back and pull the thumb away.
    if (touch.current?.from !== undefined) return;
    stops.current = { lo, hi };
    for (const end of ENDS) {
      const { place } = thumbs[end];
      // The first run places the thumbs directly, so they don't slide in on opening; later runs
      // glide.
      if (isDrawn.current) void place.springTo(placeOf(end), GLIDE);
      else place.set(placeOf(end));
    }
    isDrawn.current = true;
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [thumbs, lo, hi, last]);

  // Drops changes that lead to the same stops, so the owner isn't called for each pixel. The ref
  // is written before onChange, for the next event to build on.
  function change(next: Stops) {
    if (next.lo === stops.current.lo && next.hi === stops.current.hi) return;
    stops.current = next;
    onChange(next.lo, next.hi);
  }

  /** How far the finger has gone, towards the track's end. */
  const wayOf = (event: PointerEvent, from: number) =>
    (event.clientX - from) * (track.current!.matches(':dir(rtl)') ? -1 : 1);

  function down(event: PointerEvent<HTMLElement>) {
    // A second finger is ignored while one is down, as are mouse buttons other than the main one.
    if (touch.current || event.button !== 0) return;
    const target = event.target as Element;
    // A mouse may let go elsewhere.
    target.setPointerCapture(event.pointerId);
    const end = target.closest<HTMLElement>('[data-end]')?.dataset.end as End | undefined;
    touch.current = { id: event.pointerId, x: event.clientX, y: event.clientY, end };
    if (end) void thumbs[end].press.springTo(1, PRESS);
  }

  function move(event: PointerEvent<HTMLElement>) {
    const finger = touch.current;
    if (finger?.id !== event.pointerId) return;
    const way = wayOf(event, finger.x);
    const length = track.current!.offsetWidth;
    // Still undecided between tap, scroll and drag. Scrolling is tested first, so a slanting move
    // of 13 down and 20 across lets the sheet scroll. A sideways move that began on the bare track
    // is given up and no longer counts as a tap.
    if (finger.from === undefined) {
      if (Math.abs(event.clientY - finger.y) > SCROLLS) return release();
      if (Math.abs(way) < SLOP) return;
      if (!finger.end || last === 0) return release();
      take(finger, drivenEnd(stops.current, finger.end, way, length, last));
    }
    const end = finger.end!;
    // Asks moveEnd for the farthest stop this thumb may reach beside the other one. If that is
    // stop 5 of 10, the limit is 0.5.
    const limit = moveEnd(stops.current, end, end === 'lo' ? last : 0, last)[end] / last;
    // A thumb that began at 0.2 and moved 60 pixels on a track of 300 wants to be at 0.4.
    const wanted = Math.max(0, Math.min(1, finger.from! + way / length));
    const part = end === 'lo' ? Math.min(limit, wanted) : Math.max(limit, wanted);
    thumbs[end].place.set(part);
    // The thumb follows the finger smoothly while the owner gets the nearest stop: 0.44 with last
    // at 10 reports stop 4.
    change(moveEnd(stops.current, end, Math.round(part * last), last));
  }

  // Starts the drag. drivenEnd may have chosen the other thumb, in which case the pressed look
  // moves over to it. Setting from is what marks the touch as a drag elsewhere.
  function take(finger: Touch, end: End) {
    if (finger.end !== end) {
      void thumbs[finger.end!].press.springTo(0, PRESS);
      void thumbs[end].press.springTo(1, PRESS);
    }
    finger.end = end;
    finger.from = thumbs[end].place.value;
  }

  // Also runs when the pointer capture is lost, which follows a normal release too; the touch is
  // already cleared by then and the second call does nothing. After a drag the thumb glides from
  // where the finger left it to its stop.
  function release() {
    const { end, from } = touch.current ?? {};
    touch.current = undefined;
    if (!end) return;
    void thumbs[end].press.springTo(0, PRESS);
    if (from !== undefined) void thumbs[end].place.springTo(placeOf(end), GLIDE);
  }

  function up(event: PointerEvent<HTMLElement>) {
    // Kept in a variable, because release empties the ref before the tap is handled.
    const finger = touch.current;
    if (finger?.id !== event.pointerId) return;
    release();
    if (finger.end) return;
    const { left, right, width } = track.current!.getBoundingClientRect();
    // Distances count from the edge where reading begins. On a track from 100 to 400, a tap at 175
    // is 75 along from left to right, and 225 from right to left.
    const start = track.current!.matches(':dir(rtl)') ? right : left;
    change(tapTrack(stops.current, wayOf(event, start), width, last));
  }

  // Left and right swap with the reading direction; up always raises and down always lowers.
  // Starting from the ref lets quick presses add up before the owner renders.
  function press(event: KeyboardEvent<HTMLElement>, end: End) {
    const forward = event.currentTarget.matches(':dir(rtl)') ? 'ArrowLeft' : 'ArrowRight';
    const back = forward === 'ArrowLeft' ? 'ArrowRight' : 'ArrowLeft';
    const now = stops.current[end];
    const places: Record<string, number> = {
      ...{ [forward]: now + 1, ArrowUp: now + 1, [back]: now - 1, ArrowDown: now - 1 },
      ...{ Home: 0, End: last },
    };
    // Other keys, such as Tab, keep their normal effect. For the handled ones the default is
    // prevented, as arrows, Home and End would scroll.
    if (!(event.key in places)) return;
    event.preventDefault();
    change(moveEnd(stops.current, end, places[event.key]!, last));
  }

  // Screen readers get the stops from the props, not the optimistic ones in the ref.
  const shown = { lo, hi };
  return (
    <div
      className={styles.row}
      onPointerDown={down}
      onPointerMove={move}
      onPointerUp={up}
      onLostPointerCapture={release}
    >
      <div ref={track} className={styles.track}>
        <div className={styles.line}>
          <Drawn by={thumbs.lo.drawRest} className={styles.rest} />
          <Drawn by={thumbs.hi.drawRest} className={styles.rest} />
        </div>
        {ENDS.map((end) => (
          <Drawn key={end} by={thumbs[end].drawPlace} className={styles.carrier}>
            <div
              role="slider"
              tabIndex={0}
              data-end={end}
              aria-label={t(LABELS[end])}
              aria-valuemin={end === 'lo' ? 0 : lo + 1}
              aria-valuemax={end === 'lo' ? Math.max(0, hi - 1) : last}
              aria-valuenow={shown[end]}
              aria-valuetext={labelFor(shown[end])}
              className={styles.thumb}
              onKeyDown={(event) => press(event, end)}
            >
              <Drawn by={thumbs[end].drawHalo} className={styles.halo} />
              <Drawn by={thumbs[end].drawKnob} className={styles.knob} />
            </div>
          </Drawn>
        ))}
      </div>
    </div>
  );
}

interface DrawnProps {
  by: (element: HTMLElement) => () => void;
  className?: string;
  children?: ReactNode;
}

function Drawn({ by, className, children }: DrawnProps) {
  const element = useRef<HTMLDivElement>(null);
  // The function returned by by becomes the cleanup of the effect, so drawing stops on unmounting
  // or before another function takes over.
  useLayoutEffect(() => by(element.current!), [by]);
  return (
    <div ref={element} className={className}>
      {children}
    </div>
  );
}
