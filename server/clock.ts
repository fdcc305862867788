/** The catalogue's clock. Tests and the developer console can move it, and prices, releases and updates follow. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
}

const DAY = 86_400_000;

/** A clock that can be set to another day and goes on from there at its usual pace. */
export class MovableClock implements Clock {
  #ahead = 0;

  constructor(today?: string) {
    if (today) this.moveTo(today);
  }

  now() {
    return Date.now() + this.#ahead;
  }

  /** The day it shows (UTC), such as 2026-12-24. */
  today() {
    return new Date(this.now()).toISOString().slice(0, 10);
  }

  /** Changes the date and keeps the time of day. */
  moveTo(day: string) {
    this.#ahead = Date.parse(day) - Math.floor(Date.now() / DAY) * DAY;
  }
}
