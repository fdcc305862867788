// What the caller's collection, or one list of it, was worth day by day.
import type { Holding } from '../../catalog/worth.ts';
import type { BackendFunction } from './index.ts';

const DAYS: Record<string, number> = { '7d': 7, '30d': 30, '3m': 90, '6m': 180, '1yr': 365, max: Infinity };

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
  select item_id::float8 as "itemId", variant as printing, quantity, condition,
    extract(epoch from since)::float8 * 1000 as since, extract(epoch from until)::float8 * 1000 as until,
    custom_value as "customValue", custom_value_currency as "customValueCurrency",
    value_modifier_percent as "modifierPercent",
    case when grading_company is not null then
      json_build_object('company', grading_company, 'name', grade_name, 'number', grade_number) end as grade
  from spans where $1::bigint is null or collection_id = $1`;

const getPortfolioHistory: BackendFunction = async ({ request, user, database, worthByDay }) => {
  if (!user) return Response.json({ error: 'invalid_token' }, { status: 401 });
  const asked = (await request.json().catch(() => null)) as Record<string, unknown> | null;
  const { timeframe, listId = null } = asked ?? {};
  const days = typeof timeframe === 'string' && Object.hasOwn(DAYS, timeframe) ? DAYS[timeframe] : undefined;
  const isList = typeof listId === 'string' || typeof listId === 'number';
  if (days === undefined || (listId !== null && !(isList && /^\d{1,15}$/.test(`${listId}`)))) {
    return Response.json({ error: 'bad_request' }, { status: 400 });
  }
  const { rows } = await database.as(user, (transaction) => transaction.query<Holding>(HOLDINGS, [listId]));
  return Response.json({ userId: user.claims.sub, ...(await worthByDay(rows, days)) });
};

export default getPortfolioHistory;
