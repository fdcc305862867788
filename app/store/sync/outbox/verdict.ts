/**
 * Finds out whether a change whose answer was lost has reached the backend, by comparing it with what the backend has
 * now.
 */
import { parseItemKey, parseListTimeKey, WATCHLIST_DEFAULT_KEY, type WriteKey } from '../keys';
import type { WriteEntry } from '../pending';
import { unitOf, type Unit } from './units';

/**
 * "arrived": the backend has it. "open": what it changes is still as it was, so it can be sent. "overtaken": another
 * device has changed the same since, and nobody but the user knows what is right.
 */
type Verdict = 'arrived' | 'open' | 'overtaken';

type Replacement = Exclude<WriteEntry, { hold: true }>;

type UnitReader = (key: WriteKey) => Unit;

/** Entries that are sent, or have arrived, as a whole. */
interface Judged {
  entries: readonly Replacement[];
  verdict: Verdict;
}

/** The entries that can be compared with the backend's data, which neither holds nor a list's time can. */
export const comparable = (entries: readonly WriteEntry[]): Replacement[] =>
  entries.filter((entry): entry is Replacement => !('hold' in entry) && parseListTimeKey(entry.key) === null);

/** Judges each group of entries. Where a later change of the same unit has arrived, the earlier ones have too. */
export function judge(
  entries: readonly WriteEntry[],
  isDivisible: boolean,
  found: UnitReader,
  later: readonly WriteEntry[],
): Judged[] {
  const laterOnes = comparable(later);
  const hasArrivedLater = ({ key }: Replacement) =>
    laterOnes.some((entry) => entry.key === key && verdictOn(entry, found(key)) === 'arrived');
  return groupsOf(comparable(entries), isDivisible).map((group) => {
    // A sale takes its copies along, and copies that move leave one list for another: what came into being decides.
    const made = group.filter(({ before, after }) => !before && after);
    const verdicts = (made.length > 0 ? made : withoutDefault(group)).map((entry): Verdict => {
      const verdict = verdictOn(entry, found(entry.key));
      return verdict === 'overtaken' && hasArrivedLater(entry) ? 'arrived' : verdict;
    });
    return { entries: group, verdict: worstOf(verdicts) };
  });
}

/** Whether a watchlist was deleted is judged without looking at which one is the default by now. */
const withoutDefault = (group: readonly Replacement[]): readonly Replacement[] =>
  group.length > 1 ? group.filter(({ key }) => key !== WATCHLIST_DEFAULT_KEY) : group;

const worstOf = (verdicts: readonly Verdict[]): Verdict =>
  (['overtaken', 'open'] as const).find((verdict) => verdicts.includes(verdict)) ?? 'arrived';

function groupsOf(entries: readonly Replacement[], isDivisible: boolean): Replacement[][] {
  if (!isDivisible) return entries.length > 0 ? [[...entries]] : [];
  const groups = new Map<string, Replacement[]>();
  for (const entry of entries) {
    const name = parseItemKey(entry.key)?.clientId ?? entry.key;
    groups.set(name, [...(groups.get(name) ?? []), entry]);
  }
  return [...groups.values()];
}

function verdictOn({ key, before, after }: Replacement, now: Unit): Verdict {
  const [old, wanted] = [unitOf(key, before), unitOf(key, after)];
  if (!old) return now ? 'arrived' : 'open';
  if (!wanted) return !now ? 'arrived' : agree(old, now, Object.keys(old)) ? 'open' : 'overtaken';
  if (!now) return 'overtaken';
  const changed = Object.keys(wanted).filter((column) => wanted[column] !== old[column]);
  if (agree(wanted, now, changed)) return 'arrived';
  return agree(old, now, changed) ? 'open' : 'overtaken';
}

const agree = (one: NonNullable<Unit>, other: NonNullable<Unit>, columns: readonly string[]): boolean =>
  columns.every((column) => one[column] === other[column]);
