-- What collectors have gathered, counted over the lists that they show to others. Prices and the size of sets come from
-- the card-data service, so the server works these figures out beside the requests (community/figures.ts).

create table private.collector_figures (
  user_id uuid primary key references public.users on delete cascade,
  value_usd double precision not null,
  cards bigint not null,
  unique_cards integer not null,
  -- Since the month began.
  added integer not null,
  sets_completed integer not null,
  as_of timestamptz not null default clock_timestamp()
);

create table private.collector_sets (
  user_id uuid not null references public.users on delete cascade,
  set_id bigint not null,
  is_complete boolean not null,
  primary key (user_id, set_id)
);
create index on private.collector_sets (set_id);

-- What one copy of a row is worth, for rows that are new enough to be told of.
create table private.copy_values (
  row_id bigint primary key references public.collection_items on delete cascade,
  usd double precision
);

-- Whose figures no longer hold.
create table private.stale_collectors (
  user_id uuid primary key references public.users on delete cascade,
  since timestamptz not null default clock_timestamp()
);

create function private.doubt_figures() returns trigger language plpgsql security definer set search_path = '' as $$
begin
  insert into private.stale_collectors (user_id) select distinct user_id from changed
    on conflict (user_id) do update set since = excluded.since;
  return null;
end $$;
create trigger doubt_figures after insert on public.collection_items referencing new table as changed
  for each statement execute function private.doubt_figures();
create trigger doubt_figures_again after update on public.collection_items referencing new table as changed
  for each statement execute function private.doubt_figures();

-- A list that nobody may see any more takes its cards out of every figure at once.
create function private.forget_figures() returns trigger language plpgsql security definer set search_path = '' as $$
begin
  delete from private.collector_figures where user_id = new.user_id;
  delete from private.collector_sets where user_id = new.user_id;
  insert into private.stale_collectors (user_id) values (new.user_id)
    on conflict (user_id) do update set since = excluded.since;
  return null;
end $$;
create trigger forget_figures after update on public.collections for each row
  when (old.is_public <> new.is_public or (old.deleted_at is null and new.deleted_at is not null))
  execute function private.forget_figures();

-- Friends are the collectors whom the viewer follows. Among them it also counts who is worth the most, as far as they
-- let others know.
create function public.get_leaderboard(p_board text, p_scope text, p_limit integer default 100) returns jsonb
  language plpgsql stable security definer set search_path = '' as $$
declare
  answer jsonb;
begin
  if p_scope not in ('global', 'friends') or p_board not in ('value', 'unique', 'adds_month', 'sets')
    or (p_scope = 'global' and p_board = 'value') then
    raise exception 'There is no such board' using errcode = '22023';
  end if;
  with candidates as (
    select person.id, figures.as_of, case p_board
      when 'value' then round(value_usd::numeric, 2)::double precision
      when 'unique' then unique_cards
      when 'adds_month' then case when as_of >= date_trunc('month', now()) then added else 0 end
      when 'sets' then sets_completed end as metric
    from private.collector_figures as figures join public.users as person on person.id = figures.user_id
    where case p_scope
        when 'global' then leaderboard_opt_in and not is_private and username is not null
        else person.id = auth.uid() or person.id in (select followee_id from public.follows where follower_id = auth.uid())
      end
      and (p_board <> 'value' or not hide_values or person.id = auth.uid())
      and person.id not in (select private.strangers_to(auth.uid()))
  ), ranked as (
    select *, rank() over (order by metric desc) from candidates where metric > 0
  ), shown as (
    select * from ranked order by rank, id limit least(greatest(p_limit, 1), 100)
  )
  select jsonb_build_object(
    'asOf', (select max(as_of) from candidates),
    'entries', coalesce((select jsonb_agg(jsonb_build_object(
        'rank', rank, 'user', private.user_card(person), 'metric', metric) order by rank, shown.id)
      from shown join public.users as person on person.id = shown.id), '[]'),
    'me', (select jsonb_build_object('rank', rank, 'metric', metric) from ranked where id = auth.uid()))
  into answer;
  return answer;
end $$;
grant execute on function public.get_leaderboard to authenticated;

-- Collectors to follow: known to friends, then those who gather the same sets, then the popular ones.
create function public.get_suggestions(p_limit integer default 30) returns jsonb
  language sql stable security definer set search_path = '' as $$
  with friends as (
    select theirs.followee_id as id, count(*) from public.follows as mine
    join public.follows as theirs on theirs.follower_id = mine.followee_id
    where mine.follower_id = auth.uid() group by 1
  ), alike as (
    select theirs.user_id as id, count(*) from private.collector_sets as mine
    join private.collector_sets as theirs using (set_id)
    where mine.user_id = auth.uid() group by 1
  ), suggested as (
    select person, friends.count as friends, alike.count as sets,
      (select count(*) from public.follows where followee_id = person.id) as followers
    from public.users as person left join friends using (id) left join alike using (id)
    where person.id <> auth.uid() and not is_private and not mod_hide_username and username is not null
      and person.id not in (select followee_id from public.follows where follower_id = auth.uid())
      and person.id not in (select private.strangers_to(auth.uid()))
    order by friends.count desc nulls last, alike.count desc nulls last, followers desc, person.id
    limit least(greatest(p_limit, 1), 100)
  )
  select jsonb_build_object('users', coalesce(jsonb_agg(private.user_card(person) || case
      when friends > 0 then jsonb_build_object('reason', 'friends', 'reasonCount', friends)
      when sets > 0 then jsonb_build_object('reason', 'sets', 'reasonCount', sets)
      else jsonb_build_object('reason', 'popular', 'reasonCount', followers) end), '[]'))
  from suggested;
$$;
grant execute on function public.get_suggestions to authenticated;
