// What a command means for one thing on the backend, where that may be another than the device showed: a device knows
// nothing of the other one's latest changes, and a command speaks only for the columns that it is about.
import { COPY, WATCHED_VERSION } from '@app/lib/userData/details';
import type { Claim } from '../page/collector/diary';
import type { State } from '../page/collector/state';
import type { Done } from './verdict';

type Columns = State[string];

/** The columns that the commands so far have set. Null before the thing is made; what is gone never comes back. */
export type Fields = Columns | null | 'gone';

/** All that the command can make of the thing; nothing if the backend must refuse it. */
export type Effect = (fields: Fields) => Fields[];

/** Given by the backend. */
const GIVEN = ['id', 'created_at', 'acquired_at', 'link_key'];

/** The rest of a sale comes from its row as the backend has it, and that of returned copies from their sale. */
const SOLD = ['quantity', 'sold_price', 'sold_price_currency', 'sold_date', 'fees', 'venue', 'sold_note'];
const RETURNED = ['collection_id', 'item_id', 'quantity'];

/** Every write of a row names these, changed or not. */
const ALWAYS_WRITTEN = ['collection_id', 'item_id', 'variant', 'condition', 'quantity'];
const VERSION = WATCHED_VERSION.columns;

/** Said again for a row that the backend may not have yet. */
const DETAILS = COPY.columns.filter((name) => !ALWAYS_WRITTEN.includes(name));

const lives = (fields: Fields): fields is Columns => fields !== null && fields !== 'gone';

const pick = (from: Columns, names: readonly string[]): Columns =>
  Object.fromEntries(names.map((name) => [name, from[name]]));

const changedBy = ({ before, after }: Claim): string[] =>
  Object.keys(after!).filter((name) => !GIVEN.includes(name) && (!before || before[name] !== after![name]));

const setting =
  (columns: Columns): Effect =>
  (fields) =>
    lives(fields) ? [{ ...fields, ...columns }] : [];

/** Null if it has nothing to do with the thing. */
export function effectOf(deed: Done, thing: string, history: readonly Done[]): Effect | null {
  const claim = deed.claims.find((claim) => claim.thing === thing);
  if (!claim) return sideEffectOf(deed, thing);
  if (thing.startsWith('row')) return onRow(deed, claim);
  const { before, after } = claim;
  if (!after) return (fields) => [fields && 'gone'];
  if (!before) {
    const made = pick(after, thing.startsWith('sale') ? SOLD : changedBy(claim));
    // An entry gives way to one that watches the same version already.
    return () => (thing.startsWith('entry') && hasTwin(claim, deed, history) ? [made, null] : [made]);
  }
  const columns = pick(after, thing.startsWith('entry') ? VERSION : changedBy(claim));
  // The former default is only told to step back, and may be gone.
  const isAside = columns.is_default === false;
  return (fields) => (isAside && !lives(fields) ? [fields] : setting(columns)(fields));
}

function onRow({ command }: Done, claim: Claim): Effect {
  const { before, after } = claim;
  const isInPlace = (fields: Fields) => lives(fields) && fields.collection_id === before?.collection_id;
  if (command.type === 'SELL_ROW_SAGA') {
    const sold = Number(before!.quantity) - Number(after?.quantity ?? 0);
    return (fields) => {
      if (!lives(fields) || Number(fields.quantity) < sold) return [];
      return [fields.quantity === sold ? 'gone' : { ...fields, quantity: Number(fields.quantity) - sold }];
    };
  }
  // It is taken out of that list, and not out of another one that it has gone to.
  if (!after) return (fields) => [isInPlace(fields) ? 'gone' : fields];
  if (!before) return () => [pick(after, command.type === 'RETURN_SALE_SAGA' ? RETURNED : changedBy(claim))];
  if (command.type === 'BULK_MOVE_TO_LIST_SAGA') return setting(pick(after, ['collection_id']));

  const [write = {}] = (command.rows ?? []) as object[];
  const columns = pick(after, [
    ...ALWAYS_WRITTEN,
    ...changedBy(claim),
    ...DETAILS.filter((name) => name in write || (before.created_at === null && after[name] !== null)),
  ]);
  return (fields) => (fields === null ? [columns] : isInPlace(fields) ? setting(columns)(fields) : []);
}

function hasTwin({ thing, after }: Claim, { end }: Done, history: readonly Done[]): boolean {
  const isTwin = (other: Claim) =>
    other.thing !== thing &&
    ['watchlist_id', 'item_id', ...VERSION].every((name) => other.after?.[name] === after![name]);
  return history.some(({ start, claims }) => start <= end && claims.some(isTwin));
}

/** Some commands also reach what their device didn't show. They promised nothing about it. */
function sideEffectOf({ command }: Done, thing: string): Effect | null {
  const { type, listId, watchlistId, itemId, itemIds = [itemId], cardIds, makeDefault } = command;
  const sweeping =
    (column: string, container: unknown, items?: unknown): Effect =>
    (fields) => {
      const isReached =
        lives(fields) &&
        String(fields[column]) === container &&
        (!items || (items as string[]).includes(String(fields.item_id)));
      return isReached ? [fields, 'gone'] : [fields];
    };
  switch (`${thing.split(' ')[0]} ${makeDefault ? 'SET_DEFAULT_WATCHLIST_SAGA' : type}`) {
    case 'row REMOVE_LIST_SAGA':
    case 'row REMOVE_CARDS_FROM_LIST_SAGA':
    case 'row BULK_REMOVE_FROM_LIST_SAGA':
      return sweeping('collection_id', listId, cardIds);
    case 'entry DELETE_WATCHLIST_SAGA':
    case 'entry CLEAR_WATCHLIST_SAGA':
      return sweeping('watchlist_id', watchlistId);
    case 'entry REMOVE_FROM_WATCHLIST_SAGA':
    case 'entry WATCHLIST_BULK_REMOVE_SAGA':
      return sweeping('watchlist_id', watchlistId, itemIds);
    case 'watchlist SET_DEFAULT_WATCHLIST_SAGA':
      return (fields) => [fields, ...setting({ is_default: false })(fields)];
    default:
      return null;
  }
}
