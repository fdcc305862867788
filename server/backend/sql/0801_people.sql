-- Who follows whom, who wants nothing to do with whom, and what people say of each other to the moderators.

alter table public.users
  -- Whether friends may see what the user is looking for.
  add column share_wants boolean not null default true,
  -- The national number of a species.
  add column favorite_pokemon integer check (favorite_pokemon between 1 and 10000),
  -- Cards that the user shows first, as [{itemId, variant}].
  add column showcase jsonb not null default '[]';
grant update (share_wants, favorite_pokemon) on public.users to authenticated;

-- A name or picture that moderators have hidden can be seen again once it is another one.
create function private.lift_moderation() returns trigger language plpgsql set search_path = '' as $$
begin
  if lower(new.username) is distinct from lower(old.username) then new.mod_hide_username := false; end if;
  if new.image is distinct from old.image then new.mod_hide_avatar := false; end if;
  return new;
end $$;
create trigger lift_moderation before update of username, image on public.users for each row
  execute function private.lift_moderation();

create table public.follows (
  follower_id uuid not null references public.users on delete cascade,
  followee_id uuid not null references public.users on delete cascade,
  created_at timestamptz not null default clock_timestamp(),
  primary key (follower_id, followee_id),
  check (follower_id <> followee_id)
);
create index on public.follows (followee_id, created_at);
alter table public.follows enable row level security;
create policy "see whom one follows" on public.follows for select to authenticated
  using (follower_id = (select auth.uid()));
grant select on public.follows to authenticated;

create table private.blocks (
  user_id uuid not null references public.users on delete cascade,
  blocked_id uuid not null references public.users on delete cascade,
  created_at timestamptz not null default clock_timestamp(),
  primary key (user_id, blocked_id)
);
create index on private.blocks (blocked_id);

create table private.reports (
  id bigint generated always as identity primary key,
  reporter_id uuid references public.users on delete set null,
  user_id uuid not null references public.users on delete cascade,
  collection_id bigint references public.collections on delete set null,
  watchlist_id bigint references public.watchlists on delete set null,
  reason text not null check (char_length(reason) between 1 and 100),
  note text check (char_length(note) <= 2000),
  created_at timestamptz not null default clock_timestamp(),
  closed_at timestamptz
);
create index on private.reports (user_id);

-- Refuses what one user does too often. The app knows by the code that waiting helps.
create table private.recent_actions (
  user_id uuid not null references public.users on delete cascade,
  action text not null,
  since timestamptz not null,
  count integer not null,
  primary key (user_id, action)
);
create function private.limit_rate(kind text, most integer, span interval) returns void
  language plpgsql security definer set search_path = '' as $$
declare
  times integer;
begin
  insert into private.recent_actions as recent values (auth.uid(), kind, clock_timestamp(), 1)
  on conflict (user_id, action) do update set
    since = case when recent.since < clock_timestamp() - span then clock_timestamp() else recent.since end,
    count = case when recent.since < clock_timestamp() - span then 1 else recent.count + 1 end
  returning count into times;
  if times > most then raise exception 'Too many requests of this kind' using errcode = 'QZ429'; end if;
end $$;

-- Everybody who has blocked the viewer or is blocked by them: to each other they don't exist.
create function private.strangers_to(viewer uuid) returns setof uuid language sql stable set search_path = '' as $$
  select blocked_id from private.blocks where user_id = viewer
  union all
  select user_id from private.blocks where blocked_id = viewer;
$$;

create function private.is_following(follower uuid, followee uuid) returns boolean
  language sql stable set search_path = '' as $$
  select exists (select from public.follows where follower_id = follower and followee_id = followee);
$$;

-- Answers the user if the viewer may look at the profile, and a row of nulls otherwise. A private one is open to those
-- who follow it and to whoever has its key.
create function private.visible_user(wanted uuid, key text default null) returns public.users
  language sql stable set search_path = '' as $$
  select owner from public.users as owner
  where id = wanted and (id = auth.uid() or (
    id not in (select private.strangers_to(auth.uid()))
    and (not is_private or private_link_key = key or private.is_following(auth.uid(), id))
  ));
$$;

-- A user as lists of people show them.
create function private.user_card(person public.users) returns jsonb language sql stable set search_path = '' as $$
  select jsonb_build_object(
    'userId', person.id,
    'username', case when not person.mod_hide_username or person.id = auth.uid() then person.username end,
    'usernameHidden', person.mod_hide_username,
    'avatar', case when not person.mod_hide_avatar or person.id = auth.uid() then person.image end,
    'favoritePokemon', person.favorite_pokemon,
    'viewerFollows', private.is_following(auth.uid(), person.id),
    'followsViewer', private.is_following(person.id, auth.uid()),
    'isPrivate', person.is_private);
$$;

create function private.unavailable() returns jsonb language sql immutable set search_path = '' as
  $$ select '{"status": "unavailable"}'::jsonb $$;

create function public.follow_user(p_user_id uuid) returns void
  language plpgsql security definer set search_path = '' as $$
declare
  me public.users;
  other public.users;
begin
  -- Under a lock, so that the limit holds.
  select * into me from public.users where id = auth.uid() for no key update;
  if me.username is null then raise exception 'username_required' using errcode = '22023'; end if;
  if p_user_id = me.id then raise exception 'Nobody follows themselves' using errcode = '22023'; end if;
  if private.is_following(me.id, p_user_id) then return; end if;
  select * into other from public.users
    where id = p_user_id and id not in (select private.strangers_to(me.id));
  if not found then raise exception 'There is no such collector' using errcode = 'P0002'; end if;
  if other.is_private then raise exception 'profile_private' using errcode = '42501'; end if;
  perform private.limit_rate('follow', 60, interval '1 minute');
  if (select count(*) from public.follows where follower_id = me.id) >= 5000 then
    raise exception 'Nobody can follow more than 5000 collectors' using errcode = '54000';
  end if;
  insert into public.follows (follower_id, followee_id) values (me.id, other.id) on conflict do nothing;
end $$;
grant execute on function public.follow_user to authenticated;

create function public.unfollow_user(p_user_id uuid) returns void
  language sql security definer set search_path = '' as $$
  delete from public.follows where follower_id = auth.uid() and followee_id = p_user_id;
$$;
grant execute on function public.unfollow_user to authenticated;

create function public.remove_follower(p_user_id uuid) returns void
  language sql security definer set search_path = '' as $$
  delete from public.follows where follower_id = p_user_id and followee_id = auth.uid();
$$;
grant execute on function public.remove_follower to authenticated;

create function public.block_user(p_user_id uuid) returns void
  language plpgsql security definer set search_path = '' as $$
begin
  if p_user_id = auth.uid() then raise exception 'Nobody blocks themselves' using errcode = '22023'; end if;
  if not exists (select from public.users where id = p_user_id) then
    raise exception 'There is no such collector' using errcode = 'P0002';
  end if;
  perform private.limit_rate('block', 60, interval '1 minute');
  insert into private.blocks (user_id, blocked_id) values (auth.uid(), p_user_id) on conflict do nothing;
  delete from public.follows
    where (follower_id, followee_id) in ((auth.uid(), p_user_id), (p_user_id, auth.uid()));
end $$;
grant execute on function public.block_user to authenticated;

create function public.unblock_user(p_user_id uuid) returns void
  language sql security definer set search_path = '' as $$
  delete from private.blocks where user_id = auth.uid() and blocked_id = p_user_id;
$$;
grant execute on function public.unblock_user to authenticated;

create function public.get_blocked_users() returns jsonb
  language sql stable security definer set search_path = '' as $$
  select jsonb_build_object('users', coalesce(jsonb_agg(private.user_card(person) order by blocks.created_at desc), '[]'))
  from private.blocks join public.users as person on person.id = blocked_id
  where blocks.user_id = auth.uid();
$$;
grant execute on function public.get_blocked_users to authenticated;

create function public.report_target(p_user_id uuid, p_list_id bigint, p_reason text, p_note text,
  p_watchlist_id bigint default null, p_key text default null) returns void
  language plpgsql security definer set search_path = '' as $$
begin
  perform private.limit_rate('report', 20, interval '1 hour');
  insert into private.reports (reporter_id, user_id, collection_id, watchlist_id, reason, note)
    select auth.uid(), id,
      (select list.id from public.collections as list where list.id = p_list_id and list.user_id = person.id),
      (select list.id from public.watchlists as list where list.id = p_watchlist_id and list.user_id = person.id),
      left(p_reason, 100), left(p_note, 2000)
    from public.users as person where id = p_user_id and id <> auth.uid();
  if not found then raise exception 'There is no such collector' using errcode = 'P0002'; end if;
end $$;
grant execute on function public.report_target to authenticated;

-- A place in a list that goes on: the time and id of the last entry that was answered.
create function private.cursor_time(place jsonb) returns timestamptz language plpgsql stable set search_path = '' as $$
begin
  return (place ->> 'at')::timestamptz;
exception when others then
  raise exception 'This is no place in the list' using errcode = '22023';
end $$;

create function public.get_follow_list(p_user_id uuid, p_kind text, p_key text default null,
  p_cursor jsonb default null, p_limit integer default 50) returns jsonb
  language plpgsql stable security definer set search_path = '' as $$
declare
  most constant integer := least(greatest(p_limit, 1), 100);
  answer jsonb;
begin
  if (private.visible_user(p_user_id, p_key)).id is null then return private.unavailable(); end if;
  if p_kind not in ('followers', 'following') then
    raise exception 'There is no such list' using errcode = '22023';
  end if;
  with people as (
    select case p_kind when 'followers' then follower_id else followee_id end as id, created_at as at
    from public.follows
    where case p_kind when 'followers' then followee_id = p_user_id else follower_id = p_user_id end
  ), page as (
    select * from people
    where id not in (select private.strangers_to(auth.uid()))
      and (p_cursor is null or (at, id::text) < (private.cursor_time(p_cursor), p_cursor ->> 'id'))
    order by at desc, id::text desc limit most
  )
  select jsonb_build_object(
    'users', coalesce(jsonb_agg(private.user_card(person) order by at desc, page.id::text desc), '[]'),
    'next', case when count(*) = most then
      (select jsonb_build_object('at', at, 'id', id) from page order by at, id::text limit 1) end)
  into answer from page join public.users as person on person.id = page.id;
  return answer;
end $$;
grant execute on function public.get_follow_list to authenticated;

create function public.search_users(p_query text) returns jsonb
  language plpgsql security definer set search_path = '' as $$
declare
  term constant text := lower(ltrim(btrim(p_query), '@'));
  answer jsonb;
begin
  perform private.limit_rate('search', 120, interval '1 minute');
  select jsonb_build_object('users', coalesce(jsonb_agg(private.user_card(person)), '[]')) into answer from (
    select person from public.users as person
    where term <> '' and strpos(lower(username), term) > 0
      and not is_private and not mod_hide_username
      and id <> auth.uid() and id not in (select private.strangers_to(auth.uid()))
    order by lower(username) <> term, strpos(lower(username), term) > 1,
      (select count(*) from public.follows where followee_id = id) desc, lower(username)
    limit 30
  ) as found;
  return answer;
end $$;
grant execute on function public.search_users to authenticated;

-- Collectors that come with a new server, so that the first real one isn't alone. They have no password.
create table private.made_up_collectors (user_id uuid primary key references public.users on delete cascade);
