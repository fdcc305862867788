-- Where notices reach a user: each device has a token of its own, which belongs to whoever registered it last.
create table public.push_tokens (
  token text primary key check (char_length(token) between 16 and 200),
  user_id uuid not null references public.users on delete cascade,
  platform text,
  app_version text,
  device_model text,
  os_version text,
  locale text,
  timezone text,
  language text,
  social boolean not null,
  registered_at timestamptz not null default clock_timestamp()
);
create index on public.push_tokens (user_id);
alter table public.push_tokens enable row level security;

-- Answers the time, which tells this registration from a later one of the same device.
create function public.register_push_token(p_token text, p_platform text, p_app_version text, p_device_model text,
  p_os_version text, p_locale text, p_timezone text, p_language text, p_social boolean) returns text
  language plpgsql security definer set search_path = '' as $$
declare
  registered timestamptz;
begin
  insert into public.push_tokens as known (token, user_id, platform, app_version, device_model, os_version, locale,
    timezone, language, social)
  values (p_token, auth.uid(), left(p_platform, 20), left(p_app_version, 40), left(p_device_model, 100),
    left(p_os_version, 40), left(p_locale, 40), left(p_timezone, 60), left(p_language, 20), coalesce(p_social, true))
  on conflict (token) do update set (user_id, platform, app_version, device_model, os_version, locale, timezone,
    language, social, registered_at) = (excluded.user_id, excluded.platform, excluded.app_version, excluded.device_model,
    excluded.os_version, excluded.locale, excluded.timezone, excluded.language, excluded.social, clock_timestamp())
  returning registered_at into registered;
  -- Nobody uses so many devices at once; the oldest are gone.
  delete from public.push_tokens where token in (
    select token from public.push_tokens where user_id = auth.uid() order by registered_at desc offset 20);
  return registered::text;
end $$;
grant execute on function public.register_push_token to authenticated;

-- Asked for after the user has signed out. An unknown token, or one that was registered again since, is left alone.
create function public.unregister_push_token(p_token text, p_registered_at text) returns void
  language sql security definer set search_path = '' as $$
  delete from public.push_tokens where token = p_token and registered_at = p_registered_at::timestamptz;
$$;
grant execute on function public.unregister_push_token to anon, authenticated;

create table private.notices (
  id bigint generated always as identity primary key,
  user_id uuid not null references public.users on delete cascade,
  kind text not null,
  title text not null,
  body text not null,
  -- What a tap opens.
  screen text not null,
  params jsonb not null,
  created_at timestamptz not null default clock_timestamp(),
  sent_at timestamptz
);
create index on private.notices (user_id, kind, created_at);

-- How often a user hears of each kind, as the app's settings promise it.
create function private.notice_pause(kind text) returns interval language sql immutable as $$
  select case kind
    when 'new_follower' then interval '1 hour'
    when 'trade_match' then interval '1 day'
    when 'highlight' then interval '1 day'
    when 'weekly_recap' then interval '6 days'
  end;
$$;

-- Tells a user of something, unless they don't want to hear of it or have heard of its kind too recently. For the
-- triggers of whatever happens between people.
create function private.notify_user(user_id uuid, kind text, title text, body text, screen text,
  params jsonb default '{}') returns boolean language plpgsql security definer set search_path = '' as $$
declare
  recipient public.users;
begin
  -- One at a time for each user, so that two can't both be the first.
  select * into recipient from public.users where id = notify_user.user_id for update;
  if not found or private.notice_pause(kind) is null then return false; end if;
  if not (case kind
    when 'new_follower' then recipient.notify_new_follower
    when 'trade_match' then recipient.notify_trade_match
    when 'highlight' then recipient.notify_highlights
    when 'weekly_recap' then recipient.notify_weekly_recap end) then return false; end if;
  if exists (select from private.notices as earlier where earlier.user_id = notify_user.user_id
    and earlier.kind = notify_user.kind and earlier.created_at > clock_timestamp() - private.notice_pause(kind))
  then return false; end if;
  insert into private.notices (user_id, kind, title, body, screen, params)
    values (notify_user.user_id, notify_user.kind, notify_user.title, notify_user.body, notify_user.screen,
      notify_user.params);
  return true;
end $$;
