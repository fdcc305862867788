-- What collectors have done lately, for those who follow them. An event only names what happened; what can be told of it
-- is read when somebody looks, so that cards which have gone or lie in a private list by then are not in it.

create table private.feed_events (
  id bigint generated always as identity primary key,
  user_id uuid not null references public.users on delete cascade,
  kind text not null check (kind in ('digest', 'big_pull', 'set_completed', 'new_list', 'milestone')),
  -- For additions and new lists the quarter of a day in which they were made, in seconds since 1970; for the others the
  -- row, the set, or the amount in US dollars.
  subject bigint not null,
  at timestamptz not null default clock_timestamp(),
  unique (user_id, kind, subject)
);
create index on private.feed_events (at desc, id desc);
create index on private.feed_events (user_id, at desc, id desc);
create index on public.collection_items (user_id, created_at) where deleted_at is null;

create function private.quarter_of(at timestamptz) returns bigint language sql immutable set search_path = '' as
  $$ select floor(extract(epoch from at) / 21600)::bigint * 21600 $$;

create function private.note_additions() returns trigger language plpgsql security definer set search_path = '' as $$
begin
  insert into private.feed_events (user_id, kind, subject, at)
    select user_id, tg_argv[0], private.quarter_of(created_at), max(created_at) from added group by 1, 3
    on conflict (user_id, kind, subject) do update set at = greatest(feed_events.at, excluded.at);
  return null;
end $$;
create trigger note_additions after insert on public.collection_items referencing new table as added
  for each statement execute function private.note_additions('digest');
create trigger note_additions after insert on public.collections referencing new table as added
  for each statement execute function private.note_additions('new_list');

-- The copies that a user added in a quarter of a day and shows to others.
create function private.additions(event private.feed_events)
  returns table (item_id bigint, variant text, quantity bigint, usd double precision)
  language sql stable set search_path = '' as $$
  select copy.item_id, copy.variant, sum(copy.quantity), max(worth.usd)
  from public.collection_items as copy join public.collections as list on list.id = copy.collection_id
  left join private.copy_values as worth on worth.row_id = copy.id
  where copy.user_id = event.user_id and copy.deleted_at is null and list.is_public
    and copy.created_at >= to_timestamp(event.subject) and copy.created_at < to_timestamp(event.subject + 21600)
  group by 1, 2;
$$;

-- Null where nothing is left to tell.
create function private.feed_data(event private.feed_events, hides_values boolean) returns jsonb
  language plpgsql stable set search_path = '' as $$
declare
  data jsonb;
begin
  case event.kind
  when 'digest' then
    select jsonb_build_object('count', sum(quantity), 'top', jsonb_path_query_array(jsonb_agg(
        jsonb_build_object('itemId', item_id, 'variant', variant)
        -- The order tells which card is the dearest.
        order by case when not hides_values then usd end desc nulls last, item_id), '$[0 to 4]'))
      into data from private.additions(event) having count(*) > 0;
  when 'big_pull' then
    select jsonb_build_object('itemId', item_id, 'variant', variant, 'unitUsd', case when not hides_values then usd end)
      into data from public.collection_items as copy join public.collections as list on list.id = collection_id
      left join private.copy_values on row_id = copy.id
      where copy.id = event.subject and copy.deleted_at is null and list.is_public;
  when 'set_completed' then
    select jsonb_build_object('setId', set_id) into data from private.collector_sets
      where user_id = event.user_id and set_id = event.subject and is_complete;
  when 'milestone' then
    select jsonb_build_object('stepUsd', event.subject) into data from private.collector_figures
      where user_id = event.user_id and value_usd >= event.subject and not hides_values;
  when 'new_list' then
    select jsonb_build_object('lists', jsonb_agg(card order by id)) into data from (
      select id, private.list_card(list) as card from public.collections as list
      where user_id = event.user_id and is_public and deleted_at is null
        and created_at >= to_timestamp(event.subject) and created_at < to_timestamp(event.subject + 21600)
    ) as lists where (card -> 'cardCount')::bigint > 0 having count(*) > 0;
  end case;
  return data;
end $$;

create function public.get_feed(p_cursor jsonb default null, p_limit integer default 20) returns jsonb
  language plpgsql stable security definer set search_path = '' as $$
declare
  most constant integer := least(greatest(p_limit, 1), 50);
  before constant timestamptz := coalesce(private.cursor_time(p_cursor), 'infinity');
  before_id constant bigint := coalesce((p_cursor ->> 'id')::bigint, 0);
  answer jsonb;
begin
  with page as (
    select event, person from private.feed_events as event join public.users as person on person.id = event.user_id
    where event.user_id in (select followee_id from public.follows where follower_id = auth.uid())
      and (event.at, event.id) < (before, before_id) and event.at > now() - interval '30 days'
    order by event.at desc, event.id desc limit most
  ), told as (
    select (event).id, (event).at, (event).kind, person, private.feed_data(event, (person).hide_values) as data from page
  )
  select jsonb_build_object(
    'items', coalesce(jsonb_agg(jsonb_build_object('id', id, 'at', at, 'kind', kind,
      'user', private.user_card(person), 'data', data) order by at desc, id desc) filter (where data is not null), '[]'),
    -- Also after a page of which nothing can be told: older events may follow.
    'next', case when count(*) = most then
      (select jsonb_build_object('at', at, 'id', id) from told order by at, id limit 1) end)
  into answer from told;
  return answer;
end $$;
grant execute on function public.get_feed to authenticated;

create function public.get_feed_digest(p_event_id bigint) returns jsonb
  language plpgsql stable security definer set search_path = '' as $$
declare
  event private.feed_events;
  owner public.users;
  answer jsonb;
begin
  select * into event from private.feed_events where id = p_event_id and kind = 'digest';
  owner := private.visible_user(event.user_id);
  select jsonb_build_object('items', jsonb_agg(jsonb_build_object('itemId', item_id, 'variant', variant,
      'quantity', quantity, 'unitUsd', case when not owner.hide_values or owner.id = auth.uid() then usd end)
    order by case when not owner.hide_values or owner.id = auth.uid() then usd end desc nulls last, item_id))
  into answer from (select * from private.additions(event) limit 1000) as addition where owner.id is not null
  having count(*) > 0;
  return coalesce(answer, private.unavailable());
end $$;
grant execute on function public.get_feed_digest to authenticated;

-- Takes what the server has worked out for a user, and what of it is news: a dear card, a set that is complete, and the
-- highest amount that the collection has reached.
create function private.store_figures(owner uuid, figures jsonb, sets jsonb, news jsonb) returns void
  language plpgsql set search_path = '' as $$
declare
  -- At first there is nothing that the collection could have grown from: then the newest card tells the time.
  is_first constant boolean := not exists (select from private.collector_figures where user_id = owner);
  milestone_at constant timestamptz := case when is_first then (figures ->> 'latest')::timestamptz else now() end;
begin
  insert into private.collector_figures (user_id, value_usd, cards, unique_cards, added, sets_completed)
    select owner, value, cards, "unique", added, "setsCompleted" from jsonb_to_record(figures)
      as _ (value double precision, cards bigint, "unique" integer, added integer, "setsCompleted" integer)
    on conflict (user_id) do update set (value_usd, cards, unique_cards, added, sets_completed, as_of) =
      (excluded.value_usd, excluded.cards, excluded.unique_cards, excluded.added, excluded.sets_completed, excluded.as_of);

  delete from private.collector_sets where user_id = owner
    and set_id not in (select (set ->> 'id')::bigint from jsonb_array_elements(sets) as set);
  insert into private.collector_sets (user_id, set_id, is_complete)
    select owner, id, "isComplete" from jsonb_to_recordset(sets) as _ (id bigint, "isComplete" boolean)
    on conflict (user_id, set_id) do update set is_complete = excluded.is_complete
      where collector_sets.is_complete <> excluded.is_complete;

  insert into private.copy_values (row_id, usd)
    select id, usd from jsonb_to_recordset(news) as _ ("row" bigint, usd double precision)
    join public.collection_items on id = "row"
    on conflict (row_id) do update set usd = excluded.usd where copy_values.usd is distinct from excluded.usd;

  insert into private.feed_events (user_id, kind, subject, at)
    select owner, 'big_pull', "row", added from jsonb_to_recordset(news)
      as _ ("row" bigint, added timestamptz, "isBigPull" boolean) where "isBigPull"
    union all
    select owner, 'set_completed', id, at from jsonb_to_recordset(sets)
      as _ (id bigint, "isComplete" boolean, at timestamptz) where "isComplete"
    union all
    select owner, 'milestone', (figures ->> 'milestone')::bigint, milestone_at where figures ->> 'milestone' is not null
    on conflict do nothing;
end $$;
