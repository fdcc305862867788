-- A list or a watchlist that a device sends twice, because the first answer never came, is made once: the device gives
-- it an id of its own, as it does with copies and entries.

alter table public.collections add column client_id uuid, add unique (user_id, client_id);
alter table public.watchlists add column client_id uuid, add unique (user_id, client_id);
grant insert (client_id) on public.collections to authenticated;
grant insert (client_id) on public.watchlists to authenticated;

drop function public.create_watchlist(text, boolean, boolean);
create function public.create_watchlist(p_name text, p_make_default boolean, p_is_public boolean default true,
    p_client_id uuid default null)
  returns public.watchlists language plpgsql set search_path = '' as $$
declare
  created public.watchlists;
begin
  select * into created from public.watchlists where user_id = auth.uid() and client_id = p_client_id;
  if found then return created; end if;
  if p_make_default then perform public.set_default_watchlist(null); end if;
  insert into public.watchlists (name, is_default, is_public, client_id)
    values (p_name, p_make_default, p_is_public, p_client_id) returning * into created;
  return created;
end $$;
grant execute on function public.create_watchlist to authenticated;
