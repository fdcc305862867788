-- Whoever brings in a whole collection at once has hundreds of dear cards and complete sets on one day. Those who follow
-- them read of a few, and of everything in the digest.

-- What a user's feed has from one quarter of a day, the newest first. Of each collector it chooses the three dearest
-- cards and two sets; what has gone or become private meanwhile takes nobody's place.
create function private.feed_of_quarter(viewer uuid, quarter bigint) returns setof private.feed_events
  language sql stable set search_path = '' as $$
  with happened as (
    select event, person.hide_values from public.follows
    join private.feed_events as event on event.user_id = followee_id
    join public.users as person on person.id = followee_id
    where follower_id = viewer and event.at >= to_timestamp(quarter) and event.at < to_timestamp(quarter + 21600)
  ), dear_cards as (
    -- Of a card that came several times the dearest copy. Without values the order mustn't tell them either.
    select distinct on ((event).user_id, item_id, variant) event, case when not hide_values then usd end as usd
    from happened join public.collection_items as copy on copy.id = (event).subject and copy.deleted_at is null
    join public.collections as list on list.id = collection_id and list.is_public
    left join private.copy_values on row_id = copy.id
    where (event).kind = 'big_pull'
    order by (event).user_id, item_id, variant, usd desc nulls last, copy.id
  ), ranked as (
    select event, row_number() over (partition by (event).user_id order by usd desc nulls last, (event).id) <= 3 as is_chosen
    from dear_cards
    union all
    select event, row_number() over (partition by (event).user_id order by (event).at desc, (event).id desc) <= 2
    from happened join private.collector_sets as sets on sets.user_id = (event).user_id and set_id = (event).subject and is_complete
    where (event).kind = 'set_completed'
    union all
    select event, true from happened where (event).kind not in ('big_pull', 'set_completed')
  )
  select (event).* from ranked where is_chosen order by (event).at desc, (event).id desc;
$$;

create or replace function public.get_feed(p_cursor jsonb default null, p_limit integer default 20) returns jsonb
  language plpgsql stable security definer set search_path = '' as $$
declare
  most constant integer := least(greatest(p_limit, 1), 50);
  oldest constant timestamptz := now() - interval '30 days';
  before timestamptz := coalesce(private.cursor_time(p_cursor), 'infinity');
  before_id bigint := coalesce((p_cursor ->> 'id')::bigint, 0);
  quarter bigint;
  event private.feed_events;
  person public.users;
  data jsonb;
  items jsonb[] := '{}';
begin
  -- On until the page is full: a stretch of which nothing can be told, however long, must not end the feed.
  loop
    select private.quarter_of(at) into quarter from private.feed_events
      where user_id in (select followee_id from public.follows where follower_id = auth.uid())
        and (at, id) < (before, before_id) and at > oldest
      order by at desc, id desc limit 1;
    exit when not found;
    for event in select * from private.feed_of_quarter(auth.uid(), quarter)
      where (at, id) < (before, before_id) and at > oldest
    loop
      select * into person from public.users where id = event.user_id;
      data := private.feed_data(event, person.hide_values);
      continue when data is null;
      items := items || jsonb_build_object('id', event.id, 'at', event.at, 'kind', event.kind,
        'user', private.user_card(person), 'data', data);
      if cardinality(items) = most then
        return jsonb_build_object('items', items, 'next', jsonb_build_object('at', event.at, 'id', event.id));
      end if;
    end loop;
    before := to_timestamp(quarter);
    before_id := 0;
  end loop;
  return jsonb_build_object('items', items, 'next', null);
end $$;

create or replace function public.get_feed_digest(p_event_id bigint) returns jsonb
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
  into answer from private.additions(event) where owner.id is not null
  having count(*) > 0;
  return coalesce(answer, private.unavailable());
end $$;
