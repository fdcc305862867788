-- The last day on which a user had the app open, as far as their device told.
alter table public.users add column last_active_on date;
create function public.touch_last_active() returns void language sql security definer set search_path = '' as $$
  update public.users set last_active_on = current_date where id = auth.uid() and last_active_on is distinct from current_date;
$$;
grant execute on function public.touch_last_active to authenticated;
