/** Sums up the facts of one session. */
import { REASONS } from '@platform/vision/centering';
import type { CenteringSaveEntry, CenteringSide, TelemetryFact, TimingHistogram } from './facts';
import { addTiming, bucketIndex, emptyTiming, LOCK_EDGES, MATCH_EDGES } from './histograms';

/** Without a card for so long, the next one begins another episode. */
const EPISODE_GAP_MS = 500;
/** A card that was seen for this long without being recognised counts as missed. */
const MISS_MS = 1000;
const MANUAL_AFTER_MISS_MS = 30_000;
const MOST_CONFUSIONS = 10;
const MOST_SAVES = 20;

const [HOLDING, LOCKED] = [1, 2];
const RESTARTS = ['', 'no_card', 'moved', 'design_changed'];

type Counts = Record<string, number>;
type Fact<Kind extends TelemetryFact['k']> = Extract<TelemetryFact, { k: Kind }>;

interface Episode {
  since: number;
  last: number;
  isMatched: boolean;
}

const isMiss = ({ since, last, isMatched }: Episode) => !isMatched && last - since >= MISS_MS;

const addUp = (sum: TimingHistogram, more: TimingHistogram) => {
  sum.n += more.n;
  sum.sum += more.sum;
  sum.max = Math.max(sum.max, more.max);
  more.b.forEach((count, at) => (sum.b[at]! += count));
};

const written = ({ n, sum, max, b }: TimingHistogram) => ({
  n,
  sum: Math.round(sum),
  max: Math.round(max),
  b: [...b],
});

export class Statistics {
  /** Something happened that makes even a short session worth telling. */
  hasActivity = false;

  readonly #tool: string;
  #last: number;
  #frames = 0;
  #framesActiveMs = 0;
  readonly #infer = emptyTiming();
  readonly #match = emptyTiming();
  readonly #counts: Counts = {};
  #episode: Episode | undefined;
  #lastMiss: Episode | undefined;
  #missMs = 0;
  readonly #timeToMatch = [0, 0, 0, 0, 0];
  readonly #confusions: Omit<Fact<'confusion'>, 'k'>[] = [];
  #context: Partial<Fact<'context'>> = {};
  #contextAt: number;
  readonly #contextMs = { portrait: 0, landscape: 0, torch: 0 };
  #zoomUsed = false;
  #hold: { since: number; problem: number } | undefined;
  #lockedSince: number | undefined;
  #status: Fact<'cc_status'> | undefined;
  #cardSince: number | undefined;
  #cardMs = 0;
  readonly #timeToLock = [0, 0, 0, 0, 0];
  readonly #problems: Counts = {};
  readonly #restarts: Counts = {};
  readonly #photoMeasure = emptyTiming();
  readonly #saves: CenteringSaveEntry[] = [];

  constructor(tool: string, at: number) {
    this.#tool = tool;
    this.#last = this.#contextAt = at;
  }

  /** `activeMs` is how long the tool has been at work so far. */
  add(fact: TelemetryFact, at: number, activeMs: number): void {
    const now = (this.#last = Math.max(at, this.#last));
    if (this.#episode && now - this.#episode.last >= EPISODE_GAP_MS) this.#endEpisode(this.#episode);
    if (isActivity(fact)) this.hasActivity = true;
    switch (fact.k) {
      case 'detect':
        return this.#detect(fact, now);
      case 'frames':
        this.#frames += fact.delta.frames;
        this.#framesActiveMs = Math.max(this.#framesActiveMs, activeMs);
        addUp(this.#infer, fact.delta.infer);
        return addUp(this.#match, fact.delta.match);
      case 'context':
        this.#addContext(this.#contextMs, now);
        this.#context = fact;
        this.#contextAt = now;
        this.#zoomUsed ||= fact.zoomed;
        return;
      case 'added':
        return this.#count(fact.source === 'photo' ? 'photo_cards_added' : 'cards_added', fact.count);
      case 'dupes':
        return this.#count('dupes_filtered', fact.count);
      case 'correction':
        return this.#count(fact.source === 'photo' ? 'photo_corrections' : fact.kind);
      case 'manual_add': {
        const miss = this.#episode && isMiss(this.#episode) ? this.#episode : this.#lastMiss;
        const { modalOpenedAt: opened } = fact;
        if (miss && opened >= miss.since && opened - miss.last <= MANUAL_AFTER_MISS_MS)
          this.#count('manual_after_miss');
        return;
      }
      case 'confusion': {
        const { from, to, via } = fact;
        if (this.#confusions.length < MOST_CONFUSIONS) this.#confusions.push({ from, to, via });
        return;
      }
      case 'chooser':
        return this.#count(
          {
            opened: 'chooser_opened',
            top: 'chooser_top_pick',
            other: 'chooser_other_pick',
            dismissed: 'chooser_dismissed',
          }[fact.outcome],
        );
      case 'tap':
        this.#count('shutters');
        return this.#count(
          { matched: 'shutter_added', nomatch: 'shutter_window_miss', none: 'shutter_no_card' }[fact.status],
        );
      case 'binder':
        this.#count('binder_taps');
        this.#count('pockets_seen', fact.seen);
        this.#count('pockets_matched', fact.matched);
        this.#count('pockets_unmatched_at_commit', fact.unmatched);
        return this.#count('pockets_multi', fact.multi);
      case 'photo':
        return this.#count(fact.outcome === 'started' ? 'photo_scans' : 'photo_matched');
      case 'cc_status':
        return this.#follow(fact, now);
      case 'cc_lock':
        return this.#lock(fact, now);
      case 'cc_rescan':
        return this.#count('rescans');
      case 'cc_discard':
        return this.#count('discards');
      case 'cc_photo':
        return addTiming(this.#photoMeasure, fact.measureMs);
      case 'cc_save': {
        const { entry } = fact;
        this.#count(entry.source === 'photo' ? 'photo_saves' : 'saves');
        if (entry.source !== 'photo' && entry.matched) this.#count('matched');
        if (this.#saves.length < MOST_SAVES) this.#saves.push(entry);
      }
    }
  }

  /** Returns the figures for the session's report. The session may go on afterwards. */
  finish(at: number): Record<string, unknown> {
    const end = Math.max(at, this.#last);
    const fps = this.#framesActiveMs > 0 ? this.#frames / (this.#framesActiveMs / 1000) : 0;
    const common = {
      frames: this.#frames,
      infer_ms: written(this.#infer),
      fps: Math.round(fps * 10) / 10,
    };
    return { ...common, ...(this.#tool === 'centering' ? this.#centering(end) : this.#scanner(end)) };
  }

  #counted(names: string): Counts {
    return Object.fromEntries(names.split(' ').map((name) => [name, this.#counts[name] ?? 0]));
  }

  #scanner(end: number) {
    const context = { ...this.#contextMs };
    this.#addContext(context, end);
    const open = this.#episode && isMiss(this.#episode) ? this.#episode : undefined;
    return {
      match_ms: written(this.#match),
      ...this.#counted('detect_frames episodes episodes_matched'),
      misses: (this.#counts.misses ?? 0) + (open ? 1 : 0),
      miss_ms_total: Math.round(this.#missMs + (open ? open.last - open.since : 0)),
      time_to_match: [...this.#timeToMatch],
      ...this.#counted(
        'cards_added dupes_filtered replaced quick_deleted rescanned manual_after_miss chooser_opened ' +
          'chooser_top_pick chooser_other_pick chooser_dismissed',
      ),
      portrait_ms: Math.round(context.portrait),
      landscape_ms: Math.round(context.landscape),
      zoom_used: this.#zoomUsed,
      torch_ms: Math.round(context.torch),
      ...this.#counted(
        'shutters shutter_added shutter_window_miss shutter_no_card binder_taps pockets_seen pockets_matched ' +
          'pockets_unmatched_at_commit pockets_multi photo_scans photo_matched photo_cards_added photo_corrections',
      ),
      confusions: [...this.#confusions],
    };
  }

  #centering(end: number) {
    return {
      measure_ms: written(this.#match),
      card_seen_ms: Math.round(this.#cardMs + (this.#cardSince === undefined ? 0 : end - this.#cardSince)),
      ...this.#counted('holds holds_abandoned'),
      hold_restarts: { ...this.#restarts },
      ...this.#counted('locks_clean locks_best_guess'),
      time_to_lock: [...this.#timeToLock],
      problems: { ...this.#problems },
      ...this.#counted('rescans saves discards matched photo_captures photo_saves'),
      photo_measure_ms: written(this.#photoMeasure),
      centering_saves: this.#saves.map(encodeCenteringSave),
    };
  }

  #count(name: string, by = 1) {
    this.#counts[name] = (this.#counts[name] ?? 0) + by;
  }

  #endEpisode(episode: Episode) {
    this.#episode = undefined;
    if (!isMiss(episode)) return;
    this.#count('misses');
    this.#missMs += episode.last - episode.since;
    this.#lastMiss = episode;
  }

  #detect({ detected, matched }: Fact<'detect'>, now: number) {
    if (!detected && !matched) return;
    this.#count('detect_frames');
    if (!this.#episode) {
      this.#episode = { since: now, last: now, isMatched: false };
      this.#count('episodes');
    }
    this.#episode.last = now;
    if (!matched || this.#episode.isMatched) return;
    this.#episode.isMatched = true;
    this.#count('episodes_matched');
    this.#timeToMatch[bucketIndex(now - this.#episode.since, MATCH_EDGES)]!++;
  }

  #addContext(to: { portrait: number; landscape: number; torch: number }, now: number) {
    const since = now - this.#contextAt;
    const { portrait, torch } = this.#context;
    if (portrait !== undefined) to[portrait ? 'portrait' : 'landscape'] += since;
    if (torch) to.torch += since;
  }

  /** Follows a hold of the centering tool while it lasts, ends or begins anew. */
  #follow(fact: Fact<'cc_status'>, now: number) {
    const { state, problem, restarted, heldS, card } = fact;
    const before = this.#status;
    this.#status = fact;
    if (card) this.#cardSince ??= now;
    else if (this.#cardSince !== undefined) {
      this.#cardMs += now - this.#cardSince;
      this.#cardSince = undefined;
    }
    const wasHolding = before?.state === HOLDING;
    const reason = problem >= 0 || problem === -2 ? problem : (this.#hold?.problem ?? -1);
    if (state === HOLDING) {
      const isAnew = wasHolding && heldS < before.heldS;
      if (isAnew) {
        this.#abandon(this.#hold?.problem ?? -1);
        if (restarted !== 0) this.#restart(restarted);
      }
      if (!wasHolding || isAnew) {
        this.#lockedSince = undefined;
        this.#hold = { since: now, problem: -1 };
        this.#count('holds');
      }
      if (problem !== -1 && this.#hold) this.#hold.problem = problem;
    } else if (state === LOCKED) {
      if (!this.#hold) return;
      this.#countProblem(reason);
      this.#lockedSince = this.#hold.since;
      this.#hold = undefined;
    } else {
      this.#abandon(reason);
      if (wasHolding && restarted === 1) this.#restart(restarted);
      this.#lockedSince = undefined;
    }
  }

  #abandon(problem: number) {
    if (!this.#hold) return;
    this.#count('holds_abandoned');
    this.#countProblem(problem);
    this.#hold = undefined;
  }

  #lock({ kind, source }: Fact<'cc_lock'>, now: number) {
    if (source === 'photo') return this.#count('photo_captures');
    this.#count(kind === 'clean' ? 'locks_clean' : 'locks_best_guess');
    const since = this.#hold?.since ?? this.#lockedSince;
    if (since !== undefined) this.#timeToLock[bucketIndex(now - since, LOCK_EDGES)]!++;
    if (this.#hold) this.#countProblem(this.#hold.problem);
    this.#hold = this.#lockedSince = undefined;
  }

  #restart(code: number) {
    const name = RESTARTS[code] ?? `restart_${code}`;
    this.#restarts[name] = (this.#restarts[name] ?? 0) + 1;
  }

  #countProblem(code: number) {
    if (code < 0 && code !== -2) return;
    const name = code === -2 ? 'missing_side' : (REASONS[code] ?? `reason_${code}`);
    this.#problems[name] = (this.#problems[name] ?? 0) + 1;
  }
}

function isActivity(fact: TelemetryFact): boolean {
  if (fact.k === 'frames' || fact.k === 'context') return false;
  if (fact.k === 'detect') return fact.detected || fact.matched;
  return fact.k !== 'cc_status' || fact.card || fact.state === HOLDING || fact.state === LOCKED;
}

const flagsOf = ({ doubt, unstable, missing, edited }: CenteringSide) =>
  Number(doubt) + 2 * Number(unstable) + 4 * Number(missing) + 8 * Number(edited);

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
