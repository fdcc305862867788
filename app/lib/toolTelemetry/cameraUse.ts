/*
 * Adds up time by crediting each stretch between two changes to the state that held during it.
 */
import type { Fact } from './facts';

/** For how long the scanner was held upright or across, and lit, and whether anybody zoomed. */
export class CameraUse {
  #now: Partial<Fact<'context'>> = {};
  #since: number;
  readonly #past = { portrait: 0, landscape: 0, torch: 0 };
  #wasZoomed = false;

  constructor(at: number) {
    this.#since = at;
  }

  change(to: Fact<'context'>, at: number): void {
    // Has to come before `#now` and `#since` change: the time that passed belongs to the old
    // state.
    Object.assign(this.#past, this.#until(at));
    this.#now = to;
    this.#since = at;
    this.#wasZoomed ||= to.zoomed;
  }

  figures(end: number) {
    const { portrait, landscape, torch } = this.#until(end);
    return {
      portrait_ms: Math.round(portrait),
      landscape_ms: Math.round(landscape),
      zoom_used: this.#wasZoomed,
      torch_ms: Math.round(torch),
    };
  }

  #until(at: number) {
    // Before the first change `portrait` is undefined, so that time counts as neither upright nor
    // across.
    const { portrait, torch } = this.#now;
    const passed = at - this.#since;
    return {
      portrait: this.#past.portrait + (portrait === true ? passed : 0),
      landscape: this.#past.landscape + (portrait === false ? passed : 0),
      torch: this.#past.torch + (torch ? passed : 0),
    };
  }
}
