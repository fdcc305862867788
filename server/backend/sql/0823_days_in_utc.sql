-- Months and days begin at midnight UTC, in whatever time zone the database server is set to.
create or replace function public.get_leaderboard(p_board text, p_scope text, p_limit integer default 100) returns jsonb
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
      when 'adds_month' then case when as_of >= date_trunc('month', now(), 'UTC') then added else 0 end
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

create or replace function public.touch_last_active() returns void language sql security definer set search_path = '' as $$
  update public.users set last_active_on = today from (select (now() at time zone 'UTC')::date as today) as clock
    where id = auth.uid() and last_active_on is distinct from today;
$$;
