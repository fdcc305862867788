-- The accounts of the app's older generation, with what their owners had there.
create table private.older_accounts (
  uid text primary key,
  email text not null unique,
  -- Whoever reads mail at a proved address is the account's owner, without another proof.
  email_verified boolean not null,
  password_hash text not null,
  -- {lists: [{name, description, cards}], wishlist: cards}, each card {id, name, printing, quantity}. The id is missing
  -- for a card that is not known any more.
  content jsonb not null,
  created_at timestamptz not null default clock_timestamp(),
  lists_done integer not null default 0,
  summary jsonb
);

alter table public.users add column v3_legacy_summary jsonb;

create table private.import_leftovers (
  user_id uuid not null references public.users on delete cascade,
  display_name text not null,
  quantity integer not null,
  source text not null,
  reason text not null,
  target_name text
);
create index on private.import_leftovers (user_id);

create function public.my_v3_import_details()
  returns table (display_name text, quantity integer, source text, reason text, target_name text)
  language sql stable security definer set search_path = '' as $$
  select display_name, quantity, source, reason, target_name from private.import_leftovers where user_id = auth.uid();
$$;
grant execute on function public.my_v3_import_details to authenticated;

create function private.import_cards(user_id uuid, cards jsonb, list_id bigint, list_name text) returns integer
  language plpgsql set search_path = '' as $$
declare
  copies integer;
begin
  insert into private.import_leftovers
    select import_cards.user_id, card ->> 'name', (card ->> 'quantity')::integer, 'collection', 'unknown_card', list_name
    from jsonb_array_elements(cards) as card where card ->> 'id' is null;
  with added as (
    insert into public.collection_items (user_id, client_id, collection_id, item_id, variant, quantity)
      select import_cards.user_id, gen_random_uuid(), list_id, (card ->> 'id')::bigint, card ->> 'printing',
        (card ->> 'quantity')::integer
      from jsonb_array_elements(cards) as card where card ->> 'id' is not null
      returning quantity
  ) select coalesce(sum(quantity), 0) into copies from added;
  return copies;
end $$;

-- Brings over a few lists at a time, and at last the wishlist. Whatever was brought over is remembered in the same
-- transaction, so a call that is repeated brings nothing twice.
create function private.import_older_account(user_id uuid, wishlist_name text, untitled_list_name text) returns jsonb
  language plpgsql set search_path = '' as $$
#variable_conflict use_column
declare
  at_once constant integer := 5;
  owner public.users;
  older private.older_accounts;
  list jsonb;
  list_id bigint;
  done jsonb;
  total integer;
begin
  select * into owner from public.users where id = import_older_account.user_id for update;
  select * into older from private.older_accounts where uid = owner.firebase_uid for update;
  if older.uid is null then return '{"status": "not_linked"}'; end if;
  if owner.v3_migration_status = 'migrated' then
    return jsonb_build_object('status', 'migrated', 'summary', older.summary);
  end if;
  done := coalesce(older.summary, '{"lists": 0, "listsSkippedEmpty": 0, "copies": 0, "wishlistEntries": 0, "parked": 0,
    "parkedExcluded": 0, "imagesSkipped": 0}');
  total := jsonb_array_length(older.content -> 'lists');

  for place in older.lists_done .. least(older.lists_done + at_once, total) - 1 loop
    list := older.content -> 'lists' -> place;
    if jsonb_array_length(list -> 'cards') = 0 then
      done := done || jsonb_build_object('listsSkippedEmpty', (done ->> 'listsSkippedEmpty')::integer + 1);
      continue;
    end if;
    insert into public.collections (user_id, name, description) values (owner.id,
      coalesce(nullif(left(trim(list ->> 'name'), 100), ''), left(untitled_list_name, 100)), left(list ->> 'description', 500))
      returning id into list_id;
    done := done || jsonb_build_object('lists', (done ->> 'lists')::integer + 1, 'copies',
      (done ->> 'copies')::integer + private.import_cards(owner.id, list -> 'cards', list_id, list ->> 'name'));
  end loop;
  older.lists_done := least(older.lists_done + at_once, total);

  if older.lists_done < total then
    update private.older_accounts set lists_done = older.lists_done, summary = done where uid = older.uid;
    return jsonb_build_object('status', 'partial', 'listsDone', older.lists_done, 'listsTotal', total);
  end if;
  if jsonb_array_length(older.content -> 'wishlist') > 0 then
    insert into public.watchlists (user_id, name) values (owner.id, left(wishlist_name, 100)) returning id into list_id;
    with added as (
      insert into public.watchlist (user_id, client_id, watchlist_id, item_id)
        select distinct on (card ->> 'id') owner.id, gen_random_uuid(), list_id, (card ->> 'id')::bigint
        from jsonb_array_elements(older.content -> 'wishlist') as card where card ->> 'id' is not null
        returning 1
    ) select done || jsonb_build_object('wishlistEntries', count(*)) into done from added;
  end if;
  done := done || jsonb_build_object('parked',
    (select count(*) from private.import_leftovers where user_id = owner.id));
  update private.older_accounts set lists_done = total, summary = done where uid = older.uid;
  update public.users set v3_migration_status = 'migrated', v3_migrated_at = clock_timestamp() where id = owner.id;
  return jsonb_build_object('status', 'migrated', 'summary', done);
end $$;
