-- Watchlists and the versions of cards that wait on them. As with lists, what is gone stays and never changes again.

create table public.watchlists (
  id bigint generated always as identity primary key,
  user_id uuid not null default auth.uid() references public.users on delete cascade,
  name text not null,
  is_default boolean not null default false,
  is_public boolean not null default true,
  -- Whoever has the key may look at the watchlist, also while it is private.
  link_key text not null default replace(gen_random_uuid()::text, '-', ''),
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz not null default clock_timestamp(),
  deleted_at timestamptz,
  unique (user_id, id)
);
create unique index one_default_watchlist on public.watchlists (user_id) where is_default and deleted_at is null;

create table public.watchlist (
  id bigint generated always as identity primary key,
  user_id uuid not null default auth.uid(),
  client_id uuid not null,
  watchlist_id bigint not null,
  item_id bigint not null check (item_id > 0),
  -- Without a printing or a grade, any will do.
  variant text check (char_length(variant) between 1 and 40),
  grading_company text check (grading_company ~ '^[a-z]{2,5}$'),
  grade_name text check (char_length(grade_name) between 1 and 100),
  grade_number double precision check (grade_number between 0 and 100),
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz not null default clock_timestamp(),
  deleted_at timestamptz,
  unique (user_id, client_id),
  foreign key (user_id, watchlist_id) references public.watchlists (user_id, id) on delete cascade
);
create unique index one_entry_a_version on public.watchlist
  (watchlist_id, item_id, variant, grading_company, grade_name, grade_number) nulls not distinct
  where deleted_at is null;
create index on public.watchlist (user_id, updated_at, id);

alter table public.watchlists enable row level security;
create policy "own rows" on public.watchlists to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
create policy "what is gone stays gone" on public.watchlists as restrictive for update to authenticated
  using (deleted_at is null) with check (true);
grant select, insert (name, is_default, is_public), update (name, is_default, is_public, deleted_at)
  on public.watchlists to authenticated;
create trigger raise_updated_at before update on public.watchlists
  for each row execute function private.raise_updated_at();
create trigger refuse_text before insert or update on public.watchlists for each row
  when (new.name !~ '\S' or char_length(new.name) > 100) execute function private.refuse_text();
create trigger limit_rows after insert on public.watchlists for each row when (new.id % 10 = 0)
  execute function private.limit_rows(5000);

alter table public.watchlist enable row level security;
create policy "own rows" on public.watchlist to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
create policy "what is gone stays gone" on public.watchlist as restrictive for update to authenticated
  using (deleted_at is null) with check (true);
create policy "only into living watchlists" on public.watchlist as restrictive for insert to authenticated
  with check (exists (select from public.watchlists where id = watchlist_id and watchlists.deleted_at is null));
grant select,
  insert (user_id, client_id, watchlist_id, item_id, variant, grading_company, grade_name, grade_number),
  update (variant, grading_company, grade_name, grade_number, deleted_at) on public.watchlist to authenticated;
create trigger raise_updated_at before update on public.watchlist
  for each row execute function private.raise_updated_at();
create trigger limit_rows after insert on public.watchlist for each row when (new.id % 1000 = 0)
  execute function private.limit_rows(250000);

create function private.empty_watchlist() returns trigger language plpgsql set search_path = '' as $$
begin
  update public.watchlist set deleted_at = new.deleted_at where watchlist_id = new.id and deleted_at is null;
  return null;
end $$;
create trigger empty_watchlist after update of deleted_at on public.watchlists for each row
  when (old.deleted_at is null and new.deleted_at is not null) execute function private.empty_watchlist();

create function public.create_watchlist(p_name text, p_make_default boolean, p_is_public boolean default true)
  returns public.watchlists language plpgsql set search_path = '' as $$
declare
  created public.watchlists;
begin
  if p_make_default then perform public.set_default_watchlist(null); end if;
  insert into public.watchlists (name, is_default, is_public) values (p_name, p_make_default, p_is_public)
    returning * into created;
  return created;
end $$;
grant execute on function public.create_watchlist to authenticated;

-- Null leaves the user without a default.
create function public.set_default_watchlist(p_watchlist_id bigint) returns void
  language plpgsql set search_path = '' as $$
begin
  update public.watchlists set is_default = false
    where is_default and deleted_at is null and id is distinct from p_watchlist_id;
  if p_watchlist_id is null then return; end if;
  update public.watchlists set is_default = true where id = p_watchlist_id and deleted_at is null;
  if not found then raise exception 'The watchlist is gone' using errcode = 'P0002'; end if;
end $$;
grant execute on function public.set_default_watchlist to authenticated;

create function public.delete_watchlist(p_watchlist_id bigint) returns void
  language plpgsql set search_path = '' as $$
begin
  update public.watchlists set deleted_at = clock_timestamp() where id = p_watchlist_id and deleted_at is null;
  if not found then raise exception 'The watchlist is gone' using errcode = 'P0002'; end if;
end $$;
grant execute on function public.delete_watchlist to authenticated;
