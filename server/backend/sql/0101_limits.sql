-- What one user can keep, and what they can name of others. The limits hold to the row, whoever writes at the same time.

-- For each statement, with the added rows as "added". The argument is how many living rows of the table one user may have.
create function private.limit_living_rows() returns trigger language plpgsql set search_path = '' as $$
declare
  most constant bigint := tg_argv[0];
  counting constant text := format(
    'select count(*) from %I.%I where user_id = $1 and deleted_at is null', tg_table_schema, tg_table_name);
  owner uuid;
  living bigint;
begin
  for owner in select distinct user_id from added loop
    execute counting into living using owner;
    if living > most * 0.9 then
      -- Near the limit one after the other, so that each counts what the one before has added.
      perform pg_advisory_xact_lock(hashtextextended(tg_table_name || owner, 0));
      execute counting into living using owner;
    end if;
    if living > most then
      raise exception 'There is no room for more than % rows of %', most, tg_table_name using errcode = '54000';
    end if;
  end loop;
  return null;
end $$;

create index on public.collections (user_id) where deleted_at is null;
create index on public.collection_items (user_id) where deleted_at is null;
create index on public.watchlists (user_id) where deleted_at is null;
create index on public.watchlist (user_id) where deleted_at is null;
create index on public.collection_sales (user_id) where deleted_at is null;

drop trigger limit_rows on public.collections;
drop trigger limit_rows on public.collection_items;
drop trigger limit_rows on public.watchlists;
drop trigger limit_rows on public.watchlist;
drop trigger limit_rows on public.collection_sales;
drop function private.limit_rows;
create trigger limit_rows after insert on public.collections referencing new table as added
  for each statement execute function private.limit_living_rows(5000);
create trigger limit_rows after insert on public.collection_items referencing new table as added
  for each statement execute function private.limit_living_rows(250000);
create trigger limit_rows after insert on public.watchlists referencing new table as added
  for each statement execute function private.limit_living_rows(5000);
create trigger limit_rows after insert on public.watchlist referencing new table as added
  for each statement execute function private.limit_living_rows(250000);
create trigger limit_rows after insert on public.collection_sales referencing new table as added
  for each statement execute function private.limit_living_rows(250000);

-- Pictures of one user: 2,000 files with 200 MB.
create index on storage.objects (owner_id);
create function private.limit_files() returns trigger language plpgsql set search_path = '' as $$
declare
  files bigint;
  bytes numeric;
begin
  perform pg_advisory_xact_lock(hashtextextended('files' || new.owner_id, 0));
  select count(*), sum((metadata ->> 'size')::bigint) into files, bytes
    from storage.objects where owner_id = new.owner_id;
  if files > 2000 or bytes > 200 * 1024 * 1024 then
    raise exception 'There is no room for more pictures' using errcode = '54000';
  end if;
  return null;
end $$;
create trigger limit_files after insert or update on storage.objects for each row execute function private.limit_files();

-- A photo of one's own, or one that a sign-in service keeps. Whoever had anything else chooses again.
update public.users set image = null where char_length(image) > 1000
  or image !~ ('^(avatars/' || id || '/[\w-]+\.\w+$|https://([a-z0-9-]+\.)+(googleusercontent|facebook|fbsbx|fbcdn)\.(com|net)/)');
alter table public.users add check (char_length(image) <= 1000
  and image ~ ('^(avatars/' || id || '/[\w-]+\.\w+$|https://([a-z0-9-]+\.)+(googleusercontent|facebook|fbsbx|fbcdn)\.(com|net)/)'));

-- The list that a sale names is the seller's own. It may be gone, but its row stays as long as its user.
update public.collection_sales as sale set collection_id = null
  where collection_id is not null and not exists (
    select from public.collections as list where list.id = collection_id and list.user_id = sale.user_id);
alter table public.collection_sales add foreign key (user_id, collection_id)
  references public.collections (user_id, id) on delete set null (collection_id);
