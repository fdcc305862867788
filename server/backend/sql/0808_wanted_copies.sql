-- What one collector shows and another looks for, found in a time that grows with their cards and not with the pairs of
-- them: somebody with thousands of copies and wishes of one card would otherwise keep the database busy for minutes.

-- Copies that one user shows and another looks for. Without a printing or a grade, any will do.
create or replace function private.wanted_copies(owner uuid, seeker uuid, also_hidden boolean)
  returns table (item_id bigint, variant text) language sql stable set search_path = ''
  -- Right after many rows were added the planner takes them for a few, and would compare each with each.
  set enable_nestloop = off as $$
  with wishes as (
    select distinct wish.item_id, coalesce(wish.variant, '') as variant, coalesce(wish.grading_company, '') as company,
      case when wish.grading_company is null then -2 else coalesce(wish.grade_number, -1) end as grade
    from public.watchlist as wish join public.watchlists as list on list.id = wish.watchlist_id
    where wish.user_id = seeker and list.user_id = seeker and wish.deleted_at is null and (also_hidden or list.is_public)
  ), copies as (
    select distinct copy.item_id, copy.variant, copy.grading_company as company, coalesce(copy.grade_number, -1) as grade
    from public.collection_items as copy join public.collections as list on list.id = copy.collection_id
    where copy.user_id = owner and list.user_id = owner and copy.deleted_at is null and list.is_public
      and copy.item_id in (select item_id from wishes)
  ), offers as (
    -- Each copy fits four wishes: for any printing or its own, and for any grade or its own.
    select item_id, variant, unnest(array['', variant, '', variant]) as wanted,
      unnest(array['', '', company, company]) as company, unnest(array[-2, -2, grade, grade]) as grade
    from copies
  )
  select distinct offers.item_id, offers.variant from offers join wishes
    on (wishes.item_id, wishes.variant, wishes.company, wishes.grade)
      = (offers.item_id, offers.wanted, offers.company, offers.grade);
$$;
