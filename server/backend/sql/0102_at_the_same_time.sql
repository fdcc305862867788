-- Several devices of one user may change the same things at the same moment.

-- Whoever adds to a list or a watchlist waits for its removal, and the other way round, so that nothing is left alive
-- in one that is gone. The arguments are the table of what is added to, and the column that names it.
create function private.add_to_living() returns trigger language plpgsql set search_path = '' as $$
declare
  wanted bigint[];
  living bigint;
begin
  execute format('select array_agg(distinct %I) from added', tg_argv[1]) into wanted;
  execute format(
    'select count(*) from (select from public.%I where id = any($1) and deleted_at is null order by id for share) as parent',
    tg_argv[0]) into living using wanted;
  if living < cardinality(wanted) then
    raise exception 'What it was to be added to is gone' using errcode = '42501';
  end if;
  return null;
end $$;
create trigger add_to_living after insert on public.watchlist referencing new table as added
  for each statement execute function private.add_to_living('watchlists', 'watchlist_id');
create trigger add_to_living after insert on public.collection_items referencing new table as added
  for each statement execute function private.add_to_living('collections', 'collection_id');

create or replace function public.set_default_watchlist(p_watchlist_id bigint) returns void
  language plpgsql set search_path = '' as $$
begin
  -- One after the other: two that each take the default from a third would both put it on their own.
  perform pg_advisory_xact_lock(hashtextextended('default watchlist of ' || auth.uid(), 0));
  update public.watchlists set is_default = false
    where is_default and deleted_at is null and id is distinct from p_watchlist_id;
  if p_watchlist_id is null then return; end if;
  update public.watchlists set is_default = true where id = p_watchlist_id and deleted_at is null;
  if not found then raise exception 'The watchlist is gone' using errcode = 'P0002'; end if;
end $$;

create or replace function public.move_collection_items(p_from bigint, p_to bigint, p_client_ids uuid[]) returns json
  language plpgsql set search_path = '' as $$
declare
  moved json;
begin
  -- Both lists, always in the same order: whoever changes rows of one holds it, and would wait for these in turn.
  perform from public.collections where id in (p_from, p_to) and deleted_at is null order by id for update;
  perform from public.collections where id = p_to and deleted_at is null;
  if not found then return '[]'; end if;
  with row as (
    update public.collection_items set collection_id = p_to
    where client_id = any(p_client_ids) and collection_id in (p_from, p_to) and deleted_at is null
    returning *
  )
  select coalesce(json_agg(row), '[]') into moved from row;
  return moved;
end $$;
