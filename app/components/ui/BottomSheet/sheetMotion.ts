import { springValue, type Spring } from '@app/components/ui/motion';
import { followFinger } from './followFinger';

export type SnapPoint = number | `${number}%`;

const SHEET_SPRING: Spring = { damping: 34, stiffness: 330, clamp: true };

/** How much of a finger's way the sheet follows where it can't go. */
const RESISTANCE = 0.2;

/** Heights a second. A spring alone begins so slowly that the sheet would seem to wait. */
const RISE = 8;

/** Seconds that a thrown sheet would fly on, to see where it is headed. */
const FLIGHT = 0.12;

interface SheetElements {
  panel: HTMLElement;
  footer: HTMLElement | null;
  /** Dims what lies behind. */
  shade: HTMLElement | null;
  /** Hides the camera's picture behind a sheet that is far up. */
  solid: HTMLElement | null;
  /** What lies over that picture, and ends where the sheet begins. */
  covered: readonly HTMLElement[];
}

interface Rules {
  snapPoints: readonly SnapPoint[] | undefined;
  panDownToClose: boolean;
  solidOpacity: number;
}

/**
 * Where a sheet is, told by how many pixels of it are below its highest place: 0 there, its whole height when closed.
 * So the content may grow while it shows, and nothing has to move.
 */
export function createSheetMotion() {
  const hidden = springValue(0);
  let elements: SheetElements | undefined;
  let rules: Rules = { snapPoints: undefined, panDownToClose: true, solidOpacity: 1 };
  let height = 0;
  let room = 0;
  let places: number[] = [0];
  let sides = [0, 0];
  let dragged = false;

  function measure() {
    if (!elements) return;
    const { panel } = elements;
    const parent = panel.parentElement!;
    const { paddingTop, paddingBottom } = getComputedStyle(parent);
    height = panel.offsetHeight;
    sides = [panel.offsetLeft, panel.offsetLeft + panel.offsetWidth];
    room = parent.clientHeight - parseFloat(paddingTop) - parseFloat(paddingBottom);
    places = (rules.snapPoints ?? [height]).map((point) => {
      const wanted = typeof point === 'number' ? point : (parseFloat(point) / 100) * room;
      return Math.max(0, height - wanted);
    });
  }

  /** Below the window with its shadow. */
  const closed = () => height + 24;
  const placeOf = (index: number) => (index < 0 ? closed() : (places[index] ?? 0));

  function nearest(place: number): number {
    const indexes = [...places.keys(), ...(rules.panDownToClose ? [-1] : [])];
    const away = (index: number) => Math.abs(placeOf(index) - place);
    return indexes.reduce((best, index) => (away(index) < away(best) ? index : best));
  }

  function resist(place: number): number {
    const lowest = rules.panDownToClose ? closed() : Math.max(...places);
    const inside = Math.min(Math.max(place, 0), lowest);
    return inside + (place - inside) * RESISTANCE;
  }

  /** All but the sheet's place. */
  function beside(down: number): string {
    const [left, right] = sides;
    const top = `calc(100% - ${Math.max(0, height - down)}px)`;
    const around = '0 0, 100% 0, 100% 100%, 0 100%, 0 0';
    return `polygon(evenodd, ${around}, ${left}px 100%, ${left}px ${top}, ${right}px ${top}, ${right}px 100%, ${left}px 100%)`;
  }

  return {
    /** Draws the sheet on its elements; returns a function that ends it. */
    attach(next: SheetElements, onRelease: (index: number, speed: number) => void) {
      elements = next;
      const { panel, footer, shade, solid, covered } = next;
      measure();
      const clamp = (value: number) => Math.min(Math.max(value, 0), 1);
      const leave = [
        hidden.draw(panel, (down) => ({ transform: `translateY(${down}px)` })),
        shade &&
          hidden.draw(shade, (down) => ({
            opacity: `${clamp((height - down) / (height - placeOf(0) || 1))}`,
          })),
        // The footer stays in sight wherever the sheet rests, and leaves with it.
        footer &&
          hidden.draw(footer, (down) => ({ transform: `translateY(${-Math.min(down, placeOf(0))}px)` })),
        solid &&
          hidden.draw(solid, (down) => ({
            opacity: `${rules.solidOpacity * clamp(((height - down) / (room || 1) - 0.4) / 0.6)}`,
          })),
        ...covered.flatMap((element) => [
          hidden.draw(element, (down) => ({ clipPath: beside(down) })),
          () => void (element.style.clipPath = ''),
        ]),
      ];
      let from = 0;
      leave.push(
        followFinger(panel, {
          scrolls: () => hidden.target <= 0,
          begin() {
            dragged = true;
            measure();
            from = hidden.value;
            hidden.set(from);
          },
          move: (distance) => hidden.set(resist(from + distance)),
          end(speed) {
            dragged = false;
            onRelease(nearest(hidden.value + speed * FLIGHT), speed);
          },
        }),
      );
      return () => {
        for (const end of leave) if (end) end();
        elements = undefined;
      };
    },

    setRules(next: Rules) {
      rules = next;
    },

    /** Puts it below the window, to come up from there. */
    startClosed() {
      measure();
      hidden.set(closed());
    },

    moveTo(index: number, thrown?: number) {
      measure();
      const rises = index >= 0 && hidden.value >= closed();
      const speed = thrown ?? (rises ? -RISE * height : undefined);
      // Further up there is more to see than by scrolling.
      elements?.panel.toggleAttribute('data-low', index >= 0 && placeOf(index) > 0);
      return hidden.springTo(placeOf(index), SHEET_SPRING, speed);
    },

    /** Keeps it in its place when the room or the content has changed. */
    settle(index: number) {
      const resting = !dragged && hidden.value === hidden.target;
      measure();
      if (resting && index >= 0 && hidden.target !== placeOf(index)) hidden.set(placeOf(index));
    },
  };
}
