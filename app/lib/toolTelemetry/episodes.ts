import type { Fact } from './facts';
import { bucketIndex, MATCH_EDGES, type Tally } from './histograms';

/** Without a card for so long, the next one begins another episode. */
const GAP_MS = 500;
/** A card that was seen for this long without being recognised counts as missed. */
const MISS_MS = 1000;
const MANUAL_AFTER_MISS_MS = 30_000;

interface Episode {
  since: number;
  last: number;
  isMatched: boolean;
}

const isMiss = ({ since, last, isMatched }: Episode) => !isMatched && last - since >= MISS_MS;

/** The times in which the scanner had a card in view, and whether it recognised that. */
export class Episodes {
  readonly #tally: Tally;
  #current: Episode | undefined;
  #lastMiss: Episode | undefined;
  #missMs = 0;
  readonly #timeToMatch = [0, 0, 0, 0, 0];

  constructor(tally: Tally) {
    this.#tally = tally;
  }

  /** To be called before anything is added that happened now. */
  endIfGone(now: number): void {
    const episode = this.#current;
    if (!episode || now - episode.last < GAP_MS) return;
    this.#current = undefined;
    if (!isMiss(episode)) return;
    this.#tally.add('misses');
    this.#missMs += episode.last - episode.since;
    this.#lastMiss = episode;
  }

  detect({ detected, matched }: Fact<'detect'>, now: number): void {
    if (!detected && !matched) return;
    this.#tally.add('detect_frames');
    if (!this.#current) {
      this.#current = { since: now, last: now, isMatched: false };
      this.#tally.add('episodes');
    }
    this.#current.last = now;
    if (!matched || this.#current.isMatched) return;
    this.#current.isMatched = true;
    this.#tally.add('episodes_matched');
    this.#timeToMatch[bucketIndex(now - this.#current.since, MATCH_EDGES)]!++;
  }

  /** The user looks a card up by hand: probably one that was missed just before. */
  addByHand({ modalOpenedAt: opened }: Fact<'manual_add'>): void {
    const miss = this.#openMiss() ?? this.#lastMiss;
    if (miss && opened >= miss.since && opened - miss.last <= MANUAL_AFTER_MISS_MS)
      this.#tally.add('manual_after_miss');
  }

  figures() {
    const open = this.#openMiss();
    return {
      ...this.#tally.pick('detect_frames episodes episodes_matched'),
      misses: this.#tally.of('misses') + (open ? 1 : 0),
      miss_ms_total: Math.round(this.#missMs + (open ? open.last - open.since : 0)),
      time_to_match: [...this.#timeToMatch],
    };
  }

  #openMiss(): Episode | undefined {
    return this.#current && isMiss(this.#current) ? this.#current : undefined;
  }
}
