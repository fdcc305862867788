/** Sums up the facts of one session. */
import { CameraUse } from './cameraUse';
import { Episodes } from './episodes';
import type { CenteringSaveEntry, CenteringSide, Fact, TelemetryFact, TimingHistogram } from './facts';
import { addTiming, emptyTiming, Tally } from './histograms';
import { HOLDING, Holds, LOCKED } from './holds';

/**
 * The first ten confusions and twenty saves are kept in detail and later ones are dropped, though
 * the tally goes on counting saves.
 */
const MOST_CONFUSIONS = 10;
const MOST_SAVES = 20;

/**
 * These names must match those picked in `#scanner`; a name that isn't picked is counted but
 * doesn't reach the report.
 */
const CHOICES = {
  opened: 'chooser_opened',
  top: 'chooser_top_pick',
  other: 'chooser_other_pick',
  dismissed: 'chooser_dismissed',
};
const SHUTTER_RESULTS = {
  matched: 'shutter_added',
  nomatch: 'shutter_window_miss',
  none: 'shutter_no_card',
};

/**
 * Adds slot by slot, so both histograms must use the same edges. Nothing is rounded until
 * `written`, which keeps small errors from piling up.
 */
const addUp = (sum: TimingHistogram, more: TimingHistogram) => {
  sum.n += more.n;
  sum.sum += more.sum;
  sum.max = Math.max(sum.max, more.max);
  more.b.forEach((count, at) => (sum.b[at]! += count));
};

/**
 * Copies the slots, so that a report already handed out doesn't change when the session goes on.
 */
const written = ({ n, sum, max, b }: TimingHistogram) => ({
  n,
  sum: Math.round(sum),
  max: Math.round(max),
  b: [...b],
});

/**
 * Takes in one fact at a time through `add` and gives the figures so far through `finish`, which
 * clears nothing. Plain counts go into one tally that the episodes and holds also write to, so a
 * name used in two places would be added together. What has a course over time is left to the
 * helpers.
 */
export class Statistics {
  /** Something happened that makes even a short session worth telling. */
  hasActivity = false;

  readonly #tool: string;
  #last: number;
  #frames = 0;
  #framesActiveMs = 0;
  readonly #infer = emptyTiming();
  readonly #match = emptyTiming();
  readonly #photoMeasure = emptyTiming();
  /**
   * Must stand before the episodes and the holds, whose initializers read it.
   */
  readonly #tally = new Tally();
  readonly #episodes = new Episodes(this.#tally);
  readonly #holds = new Holds(this.#tally);
  readonly #cameraUse: CameraUse;
  readonly #confusions: Omit<Fact<'confusion'>, 'k'>[] = [];
  readonly #saves: CenteringSaveEntry[] = [];

  constructor(tool: string, at: number) {
    this.#tool = tool;
    this.#last = at;
    this.#cameraUse = new CameraUse(at);
  }

  /** `activeMs` is how long the tool has been at work so far. */
  add(fact: TelemetryFact, at: number, activeMs: number): void {
    // Time doesn't run backwards here: a fact dated before the last one is treated as happening at
    // the last one's time.
    const now = (this.#last = Math.max(at, this.#last));
    const tally = this.#tally;
    // Runs for each fact, whatever its kind, so that the episodes learn of passing time even when
    // no detect fact comes.
    this.#episodes.endIfGone(now);
    if (isActivity(fact)) this.hasActivity = true;
    switch (fact.k) {
      case 'detect':
        return this.#episodes.detect(fact, now);
      case 'frames':
        this.#frames += fact.delta.frames;
        // Reaches only to the latest frames fact, so active time after it doesn't lower the frame
        // rate.
        this.#framesActiveMs = Math.max(this.#framesActiveMs, activeMs);
        addUp(this.#infer, fact.delta.infer);
        return addUp(this.#match, fact.delta.match);
      case 'context':
        return this.#cameraUse.change(fact, now);
      case 'added':
        return tally.add(fact.source === 'photo' ? 'photo_cards_added' : 'cards_added', fact.count);
      case 'dupes':
        return tally.add('dupes_filtered', fact.count);
      case 'correction':
        // Corrections after a photo share one name, while live ones are counted under their own
        // kind.
        return tally.add(fact.source === 'photo' ? 'photo_corrections' : fact.kind);
      case 'manual_add':
        return this.#episodes.addByHand(fact);
      case 'confusion': {
        const { from, to, via } = fact;
        if (this.#confusions.length < MOST_CONFUSIONS) this.#confusions.push({ from, to, via });
        return;
      }
      case 'chooser':
        return tally.add(CHOICES[fact.outcome]);
      case 'tap':
        tally.add('shutters');
        return tally.add(SHUTTER_RESULTS[fact.status]);
      case 'binder':
        tally.add('binder_taps');
        tally.add('pockets_seen', fact.seen);
        tally.add('pockets_matched', fact.matched);
        tally.add('pockets_unmatched_at_commit', fact.unmatched);
        return tally.add('pockets_multi', fact.multi);
      case 'photo':
        return tally.add(fact.outcome === 'started' ? 'photo_scans' : 'photo_matched');
      case 'cc_status':
        return this.#holds.follow(fact, now);
      case 'cc_lock':
        return this.#holds.lock(fact, now);
      case 'cc_rescan':
        return tally.add('rescans');
      case 'cc_discard':
        return tally.add('discards');
      case 'cc_photo':
        return addTiming(this.#photoMeasure, fact.measureMs);
      case 'cc_save': {
        const { entry } = fact;
        tally.add(entry.source === 'photo' ? 'photo_saves' : 'saves');
        // Counts live saves alone, so it is a share of `saves` and not of `photo_saves`.
        if (entry.source !== 'photo' && entry.matched) tally.add('matched');
        if (this.#saves.length < MOST_SAVES) this.#saves.push(entry);
      }
    }
  }

  /** Returns the figures for the session's report. The session may go on afterwards. */
  finish(at: number): Record<string, unknown> {
    const end = Math.max(at, this.#last);
    // For example, 300 frames over 20,000 ms of active time give 15. Where no active time was
    // noted the rate is 0, which avoids a division by zero.
    const fps = this.#framesActiveMs > 0 ? this.#frames / (this.#framesActiveMs / 1000) : 0;
    const common = {
      frames: this.#frames,
      infer_ms: written(this.#infer),
      fps: Math.round(fps * 10) / 10,
    };
    return { ...common, ...(this.#tool === 'centering' ? this.#centering(end) : this.#scanner(end)) };
  }

  #scanner(end: number) {
    return {
      match_ms: written(this.#match),
      ...this.#episodes.figures(),
      ...this.#tally.pick(
        'cards_added dupes_filtered replaced quick_deleted rescanned manual_after_miss chooser_opened ' +
          'chooser_top_pick chooser_other_pick chooser_dismissed',
      ),
      ...this.#cameraUse.figures(end),
      ...this.#tally.pick(
        'shutters shutter_added shutter_window_miss shutter_no_card binder_taps pockets_seen pockets_matched ' +
          'pockets_unmatched_at_commit pockets_multi photo_scans photo_matched photo_cards_added photo_corrections',
      ),
      confusions: [...this.#confusions],
    };
  }

  /**
   * The centering tool's times arrive in the same `match` histogram as the scanner's and are
   * reported as `measure_ms`.
   */
  #centering(end: number) {
    return {
      measure_ms: written(this.#match),
      ...this.#holds.figures(end),
      ...this.#tally.pick('rescans saves discards matched photo_captures photo_saves'),
      photo_measure_ms: written(this.#photoMeasure),
      centering_saves: this.#saves.map(encodeCenteringSave),
    };
  }
}

/**
 * Decides whether a session under two seconds of active time is still told. Frames, context and an
 * empty detect fact don't count, as they can come from a tool that merely runs. A status counts
 * once it shows a card, a hold or a lock. Other kinds count, and so would a new kind added to the
 * union.
 */
function isActivity(fact: TelemetryFact): boolean {
  if (fact.k === 'frames' || fact.k === 'context') return false;
  if (fact.k === 'detect') return fact.detected || fact.matched;
  return fact.k !== 'cc_status' || fact.card || fact.state === HOLDING || fact.state === LOCKED;
}

/**
 * Gives each mark its own bit: a side that is both doubtful and edited becomes 1 + 8 = 9.
 */
const flagsOf = ({ doubt, unstable, missing, edited }: CenteringSide) =>
  Number(doubt) + 2 * Number(unstable) + 4 * Number(missing) + 8 * Number(edited);

/**
 * The lists `e` and `fl` keep the order of `sides`, so place 0 is the top. Movements are rounded
 * to tenths: 0.26 mm becomes 0.3.
 */
const encodeCenteringSave = (entry: CenteringSaveEntry) => ({
  f: entry.face === 'back' ? 'B' : 'F',
  d: entry.design,
  l: entry.layout,
  lc: Number(entry.layout_changed),
  k: entry.lock_kind === 'clean' ? 'c' : 'g',
  s: entry.source === 'photo' ? 'p' : 'l',
  m: Number(entry.matched),
  e: entry.sides.map(({ edit_mm }) => Math.round(edit_mm * 10) / 10),
  fl: entry.sides.map(flagsOf),
});
