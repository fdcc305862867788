import { COPY_COLUMNS } from './copyColumns.ts';

/**
 * A query for all copies that the caller has or had, or those of one list, with the time span in which each state of a
 * row was true. `collection_items_before` keeps the earlier states.
 */
export const HOLDINGS = `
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
