// Returns what the caller's collection, or one list of it, was worth on each day.
import { WINDOW_DAYS } from '@formats/marketFiles';
import type { Holding } from '../../catalog/worth.ts';
import { HOLDINGS } from '../holdings.ts';
import type { BackendFunction } from './index.ts';
import { Refused, signedIn } from './refused.ts';

/**
 * With no limit in days, "max" reaches back as far as there is anything to tell.
 */
const DAYS: Record<string, number> = { ...WINDOW_DAYS, max: Infinity };

const getPortfolioHistory: BackendFunction = async ({ body, user, database, worthByDay }) => {
  const caller = signedIn(user);
  const { timeframe, listId = null } = body;
  // Looks at own keys alone, since a name such as 'toString' would otherwise find an inherited
  // function.
  const days = typeof timeframe === 'string' && Object.hasOwn(DAYS, timeframe) ? DAYS[timeframe] : undefined;
  const isList = typeof listId === 'string' || typeof listId === 'number';
  // The type is checked before the text is made, which would throw for some objects. Fifteen
  // digits at most stay below 2^53, so the number is exact.
  if (days === undefined || (listId !== null && !(isList && /^\d{1,15}$/.test(`${listId}`)))) {
    throw new Refused('bad_request', 400);
  }
  const { rows } = await database.as(caller, (transaction) => transaction.query<Holding>(HOLDINGS, [listId]));
  return { userId: caller.claims.sub, ...(await worthByDay(rows, days)) };
};

export default getPortfolioHistory;
