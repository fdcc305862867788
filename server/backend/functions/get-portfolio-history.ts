// What the caller's collection, or one list of it, was worth day by day.
import { WINDOW_DAYS } from '@formats/marketFiles';
import type { Holding } from '../../catalog/worth.ts';
import { COPY_COLUMNS } from '../copyColumns.ts';
import type { BackendFunction } from './index.ts';
import { Refused, signedIn } from './refused.ts';

const DAYS: Record<string, number> = { ...WINDOW_DAYS, max: Infinity };

/** Each state of a row holds from the one before it, the first from when the row was added. */
const HOLDINGS = `
  with states as (
    select item_row_id as row_id, until, collection_id, item_id, variant, quantity, condition, grading_company,
      grade_name, grade_number, custom_value, custom_value_currency, value_modifier_percent
    from public.collection_items_before
    union all
    select id, case when deleted_at is not null then updated_at end, collection_id, item_id, variant, quantity,
      condition, grading_company, grade_name, grade_number, custom_value, custom_value_currency, value_modifier_percent
    from public.collection_items
  ), spans as (
    select states.*, coalesce(lag(until) over (partition by row_id order by until nulls last), created_at) as since
    from states join public.collection_items as item on item.id = row_id
  )
  select quantity, extract(epoch from since)::float8 * 1000 as since, extract(epoch from until)::float8 * 1000 as until,
    ${COPY_COLUMNS}
  from spans where $1::bigint is null or collection_id = $1`;

const getPortfolioHistory: BackendFunction = async ({ body, user, database, worthByDay }) => {
  const caller = signedIn(user);
  const { timeframe, listId = null } = body;
  const days = typeof timeframe === 'string' && Object.hasOwn(DAYS, timeframe) ? DAYS[timeframe] : undefined;
  const isList = typeof listId === 'string' || typeof listId === 'number';
  if (days === undefined || (listId !== null && !(isList && /^\d{1,15}$/.test(`${listId}`)))) {
    throw new Refused('bad_request', 400);
  }
  const { rows } = await database.as(caller, (transaction) => transaction.query<Holding>(HOLDINGS, [listId]));
  return { userId: caller.claims.sub, ...(await worthByDay(rows, days)) };
};

export default getPortfolioHistory;
