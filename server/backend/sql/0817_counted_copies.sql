-- Two devices may count the same copies at once, and requests may come late or, sent again by a browser, twice. So a
-- quantity may tell which count it was made from, and a change of copies what it is called.

-- The last changes of the row, the newest first, by the names that devices gave them.
alter table public.collection_items add column recent_changes uuid[] not null default '{}';
grant insert (recent_changes), update (recent_changes) on public.collection_items to authenticated;

drop function public.upsert_collection_items(bigint, jsonb);

-- Writes rows of a list and answers them: a row that is new is added, a known one takes the columns that are given and
-- keeps the others, and one without copies is removed. Rows that are gone, or lie in another list by now, are left out.
-- A known row with a "former_quantity" is only written over that many copies; if there are others, nothing of it is, and
-- the answer tells how many were "found". What a row has taken from the same change before isn't written again.
-- As a single value, since a set of rows would be cut off at the most that one request may read.
create function public.upsert_collection_items(p_collection_id bigint, p_rows jsonb, p_change uuid default null)
  returns json language plpgsql set search_path = '' as $$
declare
  -- By this list a few rows are found at once among all that the user has.
  ids uuid[] := array(select (row ->> 'client_id')::uuid from jsonb_array_elements(p_rows) as row);
  written json;
begin
  -- One request at a time for each list, so that two can't both find a row missing.
  perform from public.collections where id = p_collection_id and deleted_at is null for update;
  if not found then return '[]'; end if;

  with changes as (
    -- Of several changes of one row the last word on each column counts.
    select client_id, min(position) as place, jsonb_object_agg(key, value order by position) as given
    from jsonb_array_elements(p_rows) with ordinality as _ (row, position),
      lateral (select (row ->> 'client_id')::uuid as client_id) as named,
      lateral jsonb_each(row)
    group by client_id
  ), wanted as (
    select client_id, place, given || case when given ? 'grade' then jsonb_build_object(
      'grading_company', given #> '{grade,company}', 'grade_name', given #> '{grade,name}',
      'grade_number', given #> '{grade,number}', 'cert_number', given #> '{grade,cert}') else '{}' end as given
    from changes
  ), known as (
    select * from public.collection_items where client_id = any(ids)
  ), changed as (
    update public.collection_items as item set
      (item_id, variant, quantity, condition, language, grading_company, grade_name, grade_number, cert_number,
        custom_value, custom_value_currency, value_modifier_percent, purchase_price, purchase_price_currency,
        purchase_date, notes, deleted_at, recent_changes)
      = (select item_id, variant, quantity, condition, language, grading_company, grade_name, grade_number, cert_number,
          custom_value, custom_value_currency, value_modifier_percent, purchase_price, purchase_price_currency,
          purchase_date, notes, case when quantity = 0 then clock_timestamp() end,
          (array_remove(p_change || item.recent_changes, null))[:30]
        from jsonb_populate_record(item, given))
    from wanted
    where item.client_id = wanted.client_id and item.client_id = any(ids)
      and collection_id = p_collection_id and deleted_at is null
      and ((given ->> 'former_quantity')::integer = quantity) is not false and (p_change = any(recent_changes)) is not true
    returning item.*
  ), added as (
    insert into public.collection_items (client_id, collection_id, item_id, variant, quantity, condition, language,
      grading_company, grade_name, grade_number, cert_number, custom_value, custom_value_currency,
      value_modifier_percent, purchase_price, purchase_price_currency, purchase_date, notes, recent_changes)
    select wanted.client_id, p_collection_id, item_id, variant, quantity, condition, language,
      grading_company, grade_name, grade_number, cert_number, custom_value, custom_value_currency,
      value_modifier_percent, purchase_price, purchase_price_currency, purchase_date, notes,
      array_remove(array[p_change], null)
    from wanted, jsonb_populate_record(null::public.collection_items, given)
    where quantity > 0 and wanted.client_id not in (select client_id from known)
    order by place
    returning *
  ), answers as (
    select to_jsonb(row) - 'recent_changes' as answer from (select * from changed union all select * from added) as row
    union all
    select case when p_change = any(recent_changes) then to_jsonb(known) - 'recent_changes'
      else jsonb_build_object('client_id', client_id, 'found', quantity) end
    from known where collection_id = p_collection_id and deleted_at is null and id not in (select id from changed)
  )
  select coalesce(json_agg(answer), '[]') into written from answers;
  return written;
end $$;
grant execute on function public.upsert_collection_items to authenticated;
