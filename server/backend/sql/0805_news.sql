-- Tells those who have the app open what has just happened between people. Nobody else could be reached, so nobody else is
-- asked for, and their next notice isn't used up by one that they never got.

create function private.mention(person public.users) returns text language sql immutable set search_path = '' as $$
  select case when person.username is null or person.mod_hide_username then 'A collector' else '@' || person.username end;
$$;

-- `evenings` names the time zones in which it is Sunday evening.
create function private.tell_news(tokens text[], evenings text[]) returns void
  language plpgsql set search_path = '' as $$
declare
  fresh constant timestamptz := clock_timestamp() - interval '5 minutes';
  listener record;
  actor public.users;
  event private.feed_events;
  additions bigint;
begin
  for listener in
    select user_id, bool_or(timezone = any(evenings)) as is_evening from public.push_tokens
    where token = any(tokens) group by user_id order by user_id
  loop
    select person.* into actor from public.follows as follow join public.users as person on person.id = follower_id
      where followee_id = listener.user_id and follow.created_at > fresh order by follow.created_at desc limit 1;
    if found then
      perform private.notify_user(listener.user_id, 'new_follower', 'New follower',
        private.mention(actor) || ' follows you now.', 'Profile', jsonb_build_object('userId', actor.id));
    end if;

    select news.* into event from private.feed_events as news
      join public.follows on followee_id = news.user_id and follower_id = listener.user_id
      join public.users as person on person.id = news.user_id
      where news.at > fresh and news.kind in ('big_pull', 'set_completed', 'milestone')
        and private.feed_data(news, person.hide_values) is not null
      order by news.at desc, news.id limit 1;
    if found then
      select * into actor from public.users where id = event.user_id;
      perform private.notify_user(listener.user_id, 'highlight', 'Friend highlight', private.mention(actor) ||
        case event.kind when 'big_pull' then ' added a high-value card.' when 'set_completed' then ' completed a set.'
          else '''s collection reached a new milestone.' end, 'SocialHome');
    end if;

    -- Only friends who have just added something are compared.
    with friends as materialized (
      select person from public.follows as mine
      join public.follows as theirs on theirs.follower_id = mine.followee_id and theirs.followee_id = mine.follower_id
      join public.users as person on person.id = mine.followee_id
      where mine.follower_id = listener.user_id and (
        exists (select from public.collection_items as copy where copy.user_id = person.id and copy.deleted_at is null
          and copy.created_at > fresh)
        or exists (select from public.watchlist as wish where wish.user_id = person.id and wish.deleted_at is null
          and wish.updated_at > fresh and wish.created_at > fresh))
    )
    select (person).* into actor from friends
      where exists (select from private.wanted_copies((person).id, listener.user_id, true) as match
          join public.collection_items as copy on copy.user_id = (person).id and copy.item_id = match.item_id
          where copy.created_at > fresh and copy.deleted_at is null)
        or (person).share_wants and exists (
          select from private.wanted_copies(listener.user_id, (person).id, false) as match
          join public.watchlist as wish on wish.user_id = (person).id and wish.item_id = match.item_id
          where wish.created_at > fresh and wish.deleted_at is null)
      limit 1;
    if found then
      perform private.notify_user(listener.user_id, 'trade_match', 'Trade match',
        'You and ' || private.mention(actor) || ' could trade.', 'Trades');
    end if;

    if listener.is_evening then
      select sum(copy.quantity) into additions from public.collection_items as copy
        join public.collections as list on list.id = copy.collection_id and list.is_public
        where copy.deleted_at is null and copy.created_at > now() - interval '7 days'
          and copy.user_id in (select followee_id from public.follows where follower_id = listener.user_id);
      if additions > 0 then
        perform private.notify_user(listener.user_id, 'weekly_recap', 'Your week in cards',
          'Cards added this week by collectors you follow: ' || additions || '.', 'SocialHome');
      end if;
    end if;
  end loop;
end $$;
