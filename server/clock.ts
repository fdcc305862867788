/** The server's own time. Tests move it; prices, releases and sessions follow. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
}
