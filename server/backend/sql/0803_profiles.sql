-- What collectors may see of each other's lists. Whatever they may not see is left out of the answer.

alter table public.collections add column mod_hide_text boolean not null default false,
  add column mod_hide_image boolean not null default false;
alter table public.watchlists add column mod_hide_text boolean not null default false;

create function private.lift_list_moderation() returns trigger language plpgsql set search_path = '' as $$
begin
  if (new.name, new.description) is distinct from (old.name, old.description) then new.mod_hide_text := false; end if;
  if new.image is distinct from old.image then new.mod_hide_image := false; end if;
  return new;
end $$;
create trigger lift_moderation before update of name, description, image on public.collections for each row
  execute function private.lift_list_moderation();
create function private.lift_watchlist_moderation() returns trigger language plpgsql set search_path = '' as $$
begin
  if new.name is distinct from old.name then new.mod_hide_text := false; end if;
  return new;
end $$;
create trigger lift_moderation before update of name on public.watchlists for each row
  execute function private.lift_watchlist_moderation();

-- Someone's copies of a card are looked for by the card.
create index on public.collection_items (user_id, item_id) where deleted_at is null;

create function private.list_card(list public.collections) returns jsonb language sql stable set search_path = '' as $$
  select jsonb_build_object(
    'id', list.id,
    'name', case when not list.mod_hide_text or list.user_id = auth.uid() then list.name end,
    'description', case when not list.mod_hide_text or list.user_id = auth.uid() then list.description end,
    'textHidden', list.mod_hide_text,
    'cardCount', (select coalesce(sum(quantity), 0) from public.collection_items
      where collection_id = list.id and deleted_at is null),
    'image', case when not list.mod_hide_image or list.user_id = auth.uid() then list.image end);
$$;

-- Whether a user shows a copy of the card to others. Without a printing any copy counts.
create function private.shows_card(owner uuid, item bigint, printing text) returns boolean
  language sql stable set search_path = '' as $$
  select exists (
    select from public.collection_items as copy join public.collections as list on list.id = copy.collection_id
    where copy.user_id = owner and copy.item_id = item and copy.deleted_at is null and list.is_public
      and (printing is null or copy.variant = printing));
$$;

create function private.profile(owner public.users) returns jsonb language sql stable set search_path = '' as $$
  select case when owner.id is null then private.unavailable() else jsonb_build_object('status', 'ok', 'profile',
    private.user_card(owner) || jsonb_build_object(
      'isSelf', owner.id = auth.uid(),
      'hideValues', owner.hide_values,
      'stats', (select jsonb_build_object(
          'valueUsd', case when not owner.hide_values or owner.id = auth.uid() then value_usd end,
          'cards', cards, 'unique', unique_cards, 'setsCompleted', sets_completed, 'asOf', as_of)
        from private.collector_figures where user_id = owner.id),
      'showcase', (select coalesce(jsonb_agg(card order by place), '[]')
        from jsonb_array_elements(owner.showcase) with ordinality as _ (card, place)
        where private.shows_card(owner.id, (card ->> 'itemId')::bigint, card ->> 'variant')),
      'followerCount', (select count(*) from public.follows where followee_id = owner.id),
      'followingCount', (select count(*) from public.follows where follower_id = owner.id))) end;
$$;

create function public.get_profile_by_id(p_user_id uuid, p_key text default null) returns jsonb
  language sql stable security definer set search_path = '' as
  $$ select private.profile(private.visible_user(p_user_id, p_key)) $$;
grant execute on function public.get_profile_by_id to authenticated;

create function public.get_profile(p_username text, p_key text default null) returns jsonb
  language sql stable security definer set search_path = '' as $$
  select private.profile(private.visible_user(
    (select id from public.users where lower(username) = lower(p_username)), p_key));
$$;
grant execute on function public.get_profile to authenticated;

create function public.set_showcase(p_items jsonb) returns jsonb
  language plpgsql security definer set search_path = '' as $$
declare
  chosen jsonb;
begin
  select coalesce(jsonb_agg(jsonb_build_object('itemId', (card ->> 'itemId')::bigint, 'variant', card ->> 'variant')
    order by place), '[]') into chosen
  from jsonb_array_elements(p_items) with ordinality as _ (card, place);
  if jsonb_array_length(chosen) > 6 or exists (
    select from jsonb_array_elements(chosen) as card
    where private.shows_card(auth.uid(), (card ->> 'itemId')::bigint, card ->> 'variant') is not true
  ) then
    raise exception 'A showcase holds up to six cards from lists that others may see' using errcode = '22023';
  end if;
  update public.users set showcase = chosen where id = auth.uid();
  return chosen;
end $$;
grant execute on function public.set_showcase to authenticated;

create function public.get_profile_lists(p_user_id uuid, p_key text default null) returns jsonb
  language sql stable security definer set search_path = '' as $$
  select case when (private.visible_user(p_user_id, p_key)).id is null then private.unavailable() else
    jsonb_build_object('lists', (
      select coalesce(jsonb_agg(private.list_card(list) order by list.created_at, list.id), '[]')
      from public.collections as list where user_id = p_user_id and is_public and deleted_at is null)) end;
$$;
grant execute on function public.get_profile_lists to authenticated;

create function public.get_public_list_items(p_list_id bigint, p_key text default null, p_after_id bigint default null,
  p_limit integer default 500) returns jsonb
  language plpgsql stable security definer set search_path = '' as $$
declare
  most constant integer := least(greatest(p_limit, 1), 1000);
  list public.collections;
  owner public.users;
  shows_values boolean;
  answer jsonb;
begin
  select * into list from public.collections where id = p_list_id and is_public and deleted_at is null;
  owner := private.visible_user(list.user_id, p_key);
  if owner.id is null then return private.unavailable(); end if;
  shows_values := not owner.hide_values or owner.id = auth.uid();
  with page as (
    select * from public.collection_items
    where collection_id = list.id and deleted_at is null and id > coalesce(p_after_id, 0)
    order by id limit most
  )
  select jsonb_build_object('list', private.list_card(list), 'ownerId', owner.id,
    'items', coalesce(jsonb_agg(jsonb_build_object(
      'itemId', item_id, 'quantity', quantity, 'variant', variant, 'condition', condition,
      'customValue', case when shows_values then custom_value end,
      'customValueCurrency', case when shows_values then custom_value_currency end,
      'valueModifierPercent', case when shows_values then value_modifier_percent end,
      'gradingCompany', grading_company, 'gradeName', grade_name, 'gradeNumber', grade_number) order by id), '[]'),
    'next', case when count(*) = most then max(id) end)
  into answer from page;
  return answer;
end $$;
grant execute on function public.get_public_list_items to authenticated;

-- Watchlists are for friends who follow each other, and for whoever was given the link.
create function private.are_friends(one uuid, other uuid) returns boolean language sql stable set search_path = '' as $$
  select private.is_following(one, other) and private.is_following(other, one);
$$;

create function private.watchlist_card(list public.watchlists) returns jsonb
  language sql stable set search_path = '' as $$
  select jsonb_build_object(
    'id', list.id,
    'name', case when not list.mod_hide_text or list.user_id = auth.uid() then list.name end,
    'textHidden', list.mod_hide_text,
    'itemCount', (select count(*) from public.watchlist where watchlist_id = list.id and deleted_at is null));
$$;

create function public.get_profile_watchlists(p_user_id uuid) returns jsonb
  language sql stable security definer set search_path = '' as $$
  select jsonb_build_object('watchlists', coalesce(jsonb_agg(private.watchlist_card(list) order by list.id), '[]'))
  from public.watchlists as list join public.users as owner on owner.id = list.user_id
  where user_id = p_user_id and is_public and deleted_at is null
    and (user_id = auth.uid() or (share_wants and private.are_friends(user_id, auth.uid())));
$$;
grant execute on function public.get_profile_watchlists to authenticated;

create function public.get_watchlist_items(p_watchlist_id bigint, p_key text default null,
  p_after_id bigint default null, p_limit integer default 500) returns jsonb
  language plpgsql stable security definer set search_path = '' as $$
declare
  most constant integer := least(greatest(p_limit, 1), 1000);
  list public.watchlists;
  owner public.users;
  access text;
  answer jsonb;
begin
  select * into list from public.watchlists where id = p_watchlist_id and deleted_at is null;
  select * into owner from public.users
    where id = list.user_id and id not in (select private.strangers_to(auth.uid()));
  access := case
    when owner.id = auth.uid() then 'self'
    when not list.is_public then null
    when owner.share_wants and private.are_friends(owner.id, auth.uid()) then 'mutual'
    when list.link_key = p_key and owner.id is not null then 'key' end;
  if access is null then return private.unavailable(); end if;
  with page as (
    select * from public.watchlist
    where watchlist_id = list.id and deleted_at is null and id > coalesce(p_after_id, 0)
    order by id limit most
  )
  select jsonb_build_object('watchlist', private.watchlist_card(list), 'owner', private.user_card(owner),
    'hideValues', owner.hide_values, 'access', access,
    'items', coalesce(jsonb_agg(jsonb_build_object(
      'id', id, 'itemId', item_id, 'variant', variant,
      'gradingCompany', grading_company, 'gradeName', grade_name, 'gradeNumber', grade_number) order by id), '[]'),
    'next', case when count(*) = most then max(id) end)
  into answer from page;
  return answer;
end $$;
grant execute on function public.get_watchlist_items to authenticated;

-- Copies that one user shows and another looks for. Without a printing or a grade, any will do.
create function private.wanted_copies(owner uuid, seeker uuid, also_hidden boolean)
  returns table (item_id bigint, variant text) language sql stable set search_path = '' as $$
  select distinct copy.item_id, copy.variant
  from public.watchlist as wish join public.watchlists as wishes on wishes.id = wish.watchlist_id
  join public.collection_items as copy on copy.user_id = owner and copy.item_id = wish.item_id
  join public.collections as list on list.id = copy.collection_id
  where wish.user_id = seeker and wish.deleted_at is null and (also_hidden or wishes.is_public)
    and copy.deleted_at is null and list.is_public
    and (wish.variant is null or copy.variant = wish.variant)
    and (wish.grading_company is null
      or (copy.grading_company, copy.grade_number) is not distinct from (wish.grading_company, wish.grade_number));
$$;

create function private.card_refs(owner uuid, seeker uuid, also_hidden boolean) returns jsonb
  language sql stable set search_path = '' as $$
  select coalesce(jsonb_agg(jsonb_build_object('itemId', item_id, 'variant', variant)), '[]')
  from (select * from private.wanted_copies(owner, seeker, also_hidden) order by item_id, variant limit 501) as copy;
$$;

create function public.get_watchlist_overlap(p_user_id uuid, p_key text default null) returns jsonb
  language sql stable security definer set search_path = '' as $$
  select case when (private.visible_user(p_user_id, p_key)).id is null then private.unavailable()
    else jsonb_build_object('items', private.card_refs(p_user_id, auth.uid(), true)) end;
$$;
grant execute on function public.get_watchlist_overlap to authenticated;

create function public.get_trade_matches(p_friend uuid) returns jsonb
  language sql stable security definer set search_path = '' as $$
  select coalesce((
    select jsonb_build_object('user', private.user_card(friend),
      'theyHave', private.card_refs(friend.id, auth.uid(), true),
      'theyWant', case when share_wants then private.card_refs(auth.uid(), friend.id, false) else '[]' end,
      'sharesWants', share_wants)
    from public.users as friend where id = p_friend and private.are_friends(id, auth.uid())
  ), private.unavailable());
$$;
grant execute on function public.get_trade_matches to authenticated;

create function public.get_trade_summary() returns jsonb
  language sql stable security definer set search_path = '' as $$
  with friends as (
    select person from public.follows as mine join public.follows as theirs
      on theirs.follower_id = mine.followee_id and theirs.followee_id = mine.follower_id
    join public.users as person on person.id = mine.followee_id
    where mine.follower_id = auth.uid()
  ), counted as (
    select person,
      (select count(*) from private.wanted_copies((person).id, auth.uid(), true)) as they_have,
      case when (person).share_wants
        then (select count(*) from private.wanted_copies(auth.uid(), (person).id, false)) else 0 end as they_want
    from friends
  )
  select jsonb_build_object('hasMutuals', count(*) > 0, 'friends', coalesce(jsonb_agg(jsonb_build_object(
      'user', private.user_card(person), 'theyHave', they_have, 'theyWant', they_want)
    order by they_have + they_want desc, (person).id) filter (where they_have + they_want > 0), '[]'))
  from counted;
$$;
grant execute on function public.get_trade_summary to authenticated;
