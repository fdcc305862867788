// Whether the changes that a user saw done are still there in the end.
import type { Claim } from '../page/collector';
import type { State } from '../page/collector/state';
import type { Work } from './device';

interface Made extends Claim {
  work: Work;
  place: number;
}

/** Given by the backend, or moved by changes of other things. */
const NOT_CLAIMED = ['id', 'created_at', 'acquired_at', 'link_key', 'is_default'];

/** The rest of a sale is taken from its row. */
const SALE_COLUMNS = [
  'quantity',
  'sold_price',
  'sold_price_currency',
  'sold_date',
  'fees',
  'venue',
  'sold_note',
];

/** What differs between two states, one line for each thing. */
export function differences(one: State, other: State): string[] {
  return [...new Set([...Object.keys(one), ...Object.keys(other)])].flatMap((thing) => {
    const [a, b] = [one[thing], other[thing]];
    if (!a || !b)
      return [`${thing}: ${a ? 'only in the first' : 'only in the second'} ${JSON.stringify(a ?? b)}`];
    const columns = Object.keys(a).filter((column) => a[column] !== b[column]);
    return columns.length
      ? [`${thing}: ${columns.map((name) => `${name} ${a[name]} / ${b[name]}`).join(', ')}`]
      : [];
  });
}

/** Changes that were shown as done, are gone, and of which nothing was said. */
export function lostChanges(history: readonly Work[], end: State): string[] {
  const all = history.flatMap((work) => work.claims.map((claim, place): Made => ({ ...claim, work, place })));
  const things = new Set(all.map(({ thing }) => thing));
  return [...things].flatMap((thing) => {
    // Not numbered: the page died before it knew the backend's id.
    if (/ -\d/.test(thing)) return [];
    const made = all.filter((claim) => claim.thing === thing);
    const devices = [...new Set(made.map(({ work }) => work.device))];
    return devices.flatMap((device) => {
      const last = made.findLast(({ work }) => work.device === device && !work.isExcused);
      const problem = last && lossOf(last, made, all, end);
      return problem ? [`${thing}, ${last.command} on ${device}: ${problem}`] : [];
    });
  });
}

function lossOf(claim: Made, ofThing: readonly Made[], all: readonly Made[], end: State): string | null {
  const found = end[claim.thing] ?? null;
  const isLater = ({ work, place }: Made) =>
    work.device === claim.work.device
      ? work.start > claim.work.start || (work === claim.work && place > claim.place)
      : work.end >= claim.work.start;
  const later = ofThing.filter(isLater);
  // Copies sold on one device come off whatever the other one has left, and are sold as they are on the backend.
  const isSold = later.some(({ command }) => command === 'SELL_ROW_SAGA');
  const isClaimed = (column: string) =>
    claim.thing.startsWith('sale') ? SALE_COLUMNS.includes(column) : !NOT_CLAIMED.includes(column);
  if (!claim.after || !found) {
    if (!claim.after === !found || later.some(({ after }) => !after === !found)) return null;
    if (found) return 'it is back';
    return isSold || wasSweptAway(claim, all.filter(isLater), end) ? null : 'it is gone';
  }
  const wrong = Object.keys(found).filter(
    (column) =>
      isClaimed(column) &&
      found[column] !== claim.after![column] &&
      !later.some(({ after }) => after && after[column] === found[column]) &&
      !(column === 'quantity' && isSold),
  );
  return wrong.length
    ? wrong.map((name) => `${name} is ${found[name]} and not ${claim.after![name]}`).join(', ')
    : null;
}

const placeOf = (fields: State[string] | null) => fields?.collection_id ?? fields?.watchlist_id;

/** Other commands take away what they have never seen: with its list, its item, or its twin on the same watchlist. */
function wasSweptAway({ after, thing }: Made, later: readonly Made[], end: State): boolean {
  const place = placeOf(after);
  if (place === undefined) return false;
  const container = `${'watchlist_id' in after! ? 'watchlist' : 'list'} ${place}`;
  if (!end[container] && !thing.startsWith('sale')) return true;
  const isTwin = (fields: State[string]) =>
    ['watchlist_id', 'item_id', 'variant', 'grading_company'].every((name) => fields[name] === after![name]);
  if (thing.startsWith('entry') && Object.values(end).some(isTwin)) return true;
  return later.some(
    (other) =>
      !other.after &&
      placeOf(other.before) === place &&
      (/CLEAR|REMOVE_CARDS/.test(other.command) ||
        (thing.startsWith('entry') && other.before?.item_id === after!.item_id)),
  );
}
