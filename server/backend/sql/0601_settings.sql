-- What a user lets others see, and what they want to be told of.
alter table public.users
  add column is_private boolean not null default false,
  add column hide_values boolean not null default false,
  add column leaderboard_opt_in boolean not null default true,
  -- Whoever has the key may look at the profile, also while it is private.
  add column private_link_key text not null default replace(gen_random_uuid()::text, '-', ''),
  -- Hidden from others after reports, until the user has chosen another.
  add column mod_hide_username boolean not null default false,
  add column mod_hide_avatar boolean not null default false,
  add column notify_new_follower boolean not null default true,
  add column notify_trade_match boolean not null default true,
  add column notify_highlights boolean not null default true,
  add column notify_weekly_recap boolean not null default true;
grant update (is_private, hide_values, leaderboard_opt_in, notify_new_follower, notify_trade_match, notify_highlights,
  notify_weekly_recap) on public.users to authenticated;

-- Links with the old key lead nowhere from then on.
create function public.reset_private_link() returns text language sql security definer set search_path = '' as $$
  update public.users set private_link_key = replace(gen_random_uuid()::text, '-', '')
  where id = auth.uid() returning private_link_key;
$$;
grant execute on function public.reset_private_link to authenticated;

-- Lets the widgets of a home screen, which have no session, read for their user.
create table public.widget_tokens (
  user_id uuid primary key references public.users on delete cascade,
  token text not null unique default replace(gen_random_uuid()::text || gen_random_uuid()::text, '-', '')
);
alter table public.widget_tokens enable row level security;

create function public.get_or_create_widget_token() returns text
  language sql security definer set search_path = '' as $$
  insert into public.widget_tokens (user_id) values (auth.uid())
  on conflict (user_id) do update set user_id = excluded.user_id returning token;
$$;
grant execute on function public.get_or_create_widget_token to authenticated;

create function public.rotate_widget_token() returns text
  language sql security definer set search_path = '' as $$
  insert into public.widget_tokens (user_id) values (auth.uid())
  on conflict (user_id) do update set token = excluded.token returning token;
$$;
grant execute on function public.rotate_widget_token to authenticated;
