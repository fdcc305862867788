-- Removed rows stay, since other devices have to learn of them. So what one user can add and remove within 30 days is
-- limited too, at many times what it takes to delete a whole collection and import it again.
create function private.limit_removed_rows() returns trigger language plpgsql set search_path = '' as $$
declare
  most constant bigint := tg_argv[0];
  owner uuid;
  removed bigint;
begin
  -- Counting takes long for whoever has many, and a few more don't matter: a single row is seldom counted.
  if random() * 1000 > (select count(*) from added) then return null; end if;
  for owner in select distinct user_id from added loop
    execute format('select count(*) from %I.%I where user_id = $1 and deleted_at is not null
      and updated_at > clock_timestamp() - interval ''30 days''', tg_table_schema, tg_table_name)
      into removed using owner;
    if removed > most then
      raise exception 'Too many rows of % have been removed lately', tg_table_name using errcode = '54000';
    end if;
  end loop;
  return null;
end $$;

create trigger limit_removed_rows after insert on public.collections referencing new table as added
  for each statement execute function private.limit_removed_rows(50000);
create trigger limit_removed_rows after insert on public.collection_items referencing new table as added
  for each statement execute function private.limit_removed_rows(2000000);
create trigger limit_removed_rows after insert on public.watchlists referencing new table as added
  for each statement execute function private.limit_removed_rows(50000);
create trigger limit_removed_rows after insert on public.watchlist referencing new table as added
  for each statement execute function private.limit_removed_rows(2000000);
create trigger limit_removed_rows after insert on public.collection_sales referencing new table as added
  for each statement execute function private.limit_removed_rows(2000000);
