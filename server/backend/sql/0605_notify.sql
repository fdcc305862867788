-- Tells a user of something, unless they don't want to hear of it or have heard of its kind too recently.
create or replace function private.notify_user(user_id uuid, kind text, title text, body text, screen text,
  params jsonb default '{}') returns boolean language plpgsql security definer set search_path = '' as $$
declare
  recipient public.users;
begin
  -- One at a time for each user, so that two can't both be the first.
  select * into recipient from public.users where id = notify_user.user_id for no key update;
  if not found or private.notice_pause(kind) is null then return false; end if;
  if not (case kind
    when 'new_follower' then recipient.notify_new_follower
    when 'trade_match' then recipient.notify_trade_match
    when 'highlight' then recipient.notify_highlights
    when 'weekly_recap' then recipient.notify_weekly_recap end) then return false; end if;
  if exists (select from private.notices as earlier where earlier.user_id = notify_user.user_id
    and earlier.kind = notify_user.kind and earlier.created_at > clock_timestamp() - private.notice_pause(notify_user.kind))
  then return false; end if;
  insert into private.notices (user_id, kind, title, body, screen, params)
    values (notify_user.user_id, notify_user.kind, notify_user.title, notify_user.body, notify_user.screen,
      notify_user.params);
  return true;
end $$;
