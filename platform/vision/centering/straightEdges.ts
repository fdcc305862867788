/** Finds the straight edges that run along a strip from end to end, whatever print and dirt lie between. */
import { changesAcross, type Strip } from './strip';

export interface StraightEdge {
  /** Where it crosses the strip, in samples, at its two ends. */
  readonly start: number;
  readonly end: number;
  /** The share of the stations that show it. */
  readonly support: number;
  /** How much the colours change there, in the middle of those stations. */
  readonly strength: number;
  /** How far those stations lie from the line, in samples. */
  readonly spread: number;
  /** From 0 to 1: whether the colours change in the same way all along, as they do beside a card but not in a cloth. */
  readonly likeness: number;
}

interface Search {
  /** Samples on either side of an edge that are compared. */
  readonly reach: number;
  /** The weakest change that may be an edge. */
  readonly faintest: number;
  /** How far the line may move across the strip on its way, in samples. */
  readonly slant: number;
  /** Lines nearer to each other than this, in samples, are one. */
  readonly distinct: number;
  readonly most: number;
  readonly leastSupport: number;
}

interface Peak {
  readonly at: number;
  readonly change: number;
}

/** Finds edges, the strongest first, by letting the peaks of all stations vote for lines (a Hough transform). */
export function findStraightEdges(strip: Strip, search: Search): StraightEdge[] {
  const changes = changesAcross(strip, search.reach);
  const peaks = Array.from({ length: strip.stations }, (_, station) =>
    peaksIn(changes.subarray(station * strip.depth, (station + 1) * strip.depth), search.faintest),
  );
  const votes = castVotes(peaks, strip.depth);
  const found: StraightEdge[] = [];
  for (const { start, end } of likeliestLines(votes, strip, search)) {
    const edge = fit(strip, peaks, start, end, search);
    if (!edge || edge.support < search.leastSupport) continue;
    const isKnown = found.some(
      (other) =>
        Math.abs(other.start - edge.start) < search.distinct &&
        Math.abs(other.end - edge.end) < search.distinct,
    );
    if (!isKnown) found.push(edge);
    if (found.length === search.most) break;
  }
  return found;
}

/** Local maxima of the change of colour, interpolated between samples. */
function peaksIn(changes: Float32Array, faintest: number): Peak[] {
  const peaks: Peak[] = [];
  for (let at = 1; at < changes.length - 1; at++) {
    const [before, change, after] = [changes[at - 1]!, changes[at]!, changes[at + 1]!];
    if (change < faintest || change < before || change <= after) continue;
    const curve = before - 2 * change + after;
    // A change lies between two samples.
    peaks.push({ at: at - 0.5 + (curve < 0 ? (before - after) / (2 * curve) : 0), change });
  }
  return peaks;
}

/** The change of colour from which a peak has a full vote, so that strong edges don't outweigh many faint ones. */
const WEIGHTY = 40;

function castVotes(peaks: readonly (readonly Peak[])[], depth: number): Float32Array {
  const votes = new Float32Array(peaks.length * depth);
  for (const [station, ofStation] of peaks.entries()) {
    for (const { at, change } of ofStation) {
      const weight = 0.5 + 0.5 * Math.min(1, change / WEIGHTY);
      for (let near = Math.max(0, Math.ceil(at - 2)); near <= Math.min(depth - 1, at + 2); near++) {
        const vote = weight * (1 - Math.abs(near - at) / 3);
        const place = station * depth + near;
        votes[place] = Math.max(votes[place]!, vote);
      }
    }
  }
  return votes;
}

/** The lines with the most votes, without their close neighbours. */
function likeliestLines(votes: Float32Array, { stations, depth }: Strip, { slant, distinct, most }: Search) {
  const STEP = 2;
  const lines: { start: number; end: number; score: number }[] = [];
  for (let start = 0; start < depth; start += STEP) {
    const last = Math.min(depth - 1, start + slant);
    for (let end = Math.max(0, start - slant); end <= last; end += STEP) {
      let score = 0;
      const step = (end - start) / stations;
      for (let station = 0, at = start + step / 2 + 0.5; station < stations; station++, at += step) {
        score += votes[station * depth + (at | 0)]!;
      }
      if (score > stations * 0.2) lines.push({ start, end, score });
    }
  }
  lines.sort((one, other) => other.score - one.score);
  const chosen: typeof lines = [];
  for (const line of lines) {
    const isNear = chosen.some(
      ({ start, end }) => Math.abs(start - line.start) < distinct && Math.abs(end - line.end) < distinct,
    );
    if (!isNear) chosen.push(line);
    if (chosen.length === most * 3) break;
  }
  return chosen;
}

/** Least squares over the peaks nearest to the line, which draws closer to them each time. */
function fit(
  strip: Strip,
  peaks: readonly (readonly Peak[])[],
  start: number,
  end: number,
  { distinct: within, reach }: Search,
): StraightEdge | undefined {
  const { length } = peaks;
  let line = { start, end };
  let members: { station: number; along: number; at: number; change: number }[] = [];
  let spread = 0;
  for (const tolerance of [within, within / 2, within / 3, within / 3]) {
    members = [];
    for (const [station, ofStation] of peaks.entries()) {
      const along = (station + 0.5) / length;
      const expected = line.start + (line.end - line.start) * along;
      let nearest: Peak | undefined;
      for (const peak of ofStation) {
        const away = Math.abs(peak.at - expected);
        if (away <= Math.max(1, tolerance) && away < Math.abs((nearest?.at ?? Infinity) - expected))
          nearest = peak;
      }
      if (nearest) members.push({ station, along, at: nearest.at, change: nearest.change });
    }
    if (members.length < length / 5) return undefined;
    line = leastSquares(members);
    spread = median(
      members.map(({ along, at }) => Math.abs(at - line.start - (line.end - line.start) * along)),
    );
  }
  return {
    ...line,
    support: members.length / length,
    strength: median(members.map(({ change }) => change)),
    spread,
    likeness: likenessOf(strip, members, reach),
  };
}

/** How similar the colour changes are along the edge: the length of their sum, relative to the sum of their lengths. */
function likenessOf(
  { depth, colours }: Strip,
  members: readonly { station: number; at: number }[],
  reach: number,
): number {
  const together = [0, 0, 0];
  let apart = 0;
  for (const { station, at } of members) {
    const middle = Math.round(at + 0.5);
    let size = 0;
    for (let colour = 0; colour < 3; colour++) {
      let change = 0;
      for (let away = 0; away < reach; away++) {
        const before = (station * depth + Math.max(0, middle - 1 - away)) * 3 + colour;
        const after = (station * depth + Math.min(depth - 1, middle + away)) * 3 + colour;
        change += (colours[after]! || 0) - (colours[before]! || 0);
      }
      together[colour]! += change;
      size += change ** 2;
    }
    apart += Math.sqrt(size);
  }
  return apart > 0 ? Math.hypot(...together) / apart : 0;
}

/** Between two bands beside the edge, from `near` to `far` samples away, each taken as a whole. */
export function contrastAcross(
  { stations, depth, colours }: Strip,
  { start, end }: StraightEdge,
  near: number,
  far: number,
): number {
  const sums = [0, 0, 0];
  let count = 0;
  for (let station = 0; station < stations; station++) {
    const middle = Math.round(start + ((end - start) * (station + 0.5)) / stations);
    for (let away = Math.max(2, Math.round(near)); away <= Math.max(3, far); away++) {
      const [before, after] = [middle - away, middle + away];
      if (before < 0 || after >= depth) continue;
      const [one, other] = [(station * depth + before) * 3, (station * depth + after) * 3];
      if (Number.isNaN(colours[one]! + colours[other]!)) continue;
      for (let colour = 0; colour < 3; colour++)
        sums[colour]! += colours[other + colour]! - colours[one + colour]!;
      count++;
    }
  }
  return count ? Math.hypot(...sums) / count : 0;
}

function leastSquares(points: readonly { along: number; at: number }[]) {
  const mean = (of: (point: { along: number; at: number }) => number) =>
    points.reduce((sum, point) => sum + of(point), 0) / points.length;
  const [x, y] = [mean(({ along }) => along), mean(({ at }) => at)];
  const across = mean(({ along, at }) => (along - x) * (at - y));
  const slope = across / (mean(({ along }) => (along - x) ** 2) || 1);
  return { start: y - slope * x, end: y + slope * (1 - x) };
}

export function median(values: readonly number[]): number {
  if (values.length === 0) return NaN;
  const sorted = values.toSorted((one, other) => one - other);
  const middle = sorted.length >> 1;
  return sorted.length % 2 ? sorted[middle]! : (sorted[middle - 1]! + sorted[middle]!) / 2;
}
