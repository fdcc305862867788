-- The user's lists and the copies in them. Devices hear of a removal as of any other change, so nothing is deleted:
-- deleted_at tells what is gone, and what is gone never changes again.

create table public.collections (
  id bigint generated always as identity primary key,
  user_id uuid not null default auth.uid() references public.users on delete cascade,
  name text not null,
  description text,
  -- A picture that the user has stored.
  image text check (starts_with(image, 'list-images/' || user_id || '/') and char_length(image) <= 200),
  is_public boolean not null default true,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz not null default clock_timestamp(),
  deleted_at timestamptz,
  unique (user_id, id)
);

create table public.collection_items (
  id bigint generated always as identity primary key,
  user_id uuid not null default auth.uid(),
  -- Chosen by the device, so that a row is known before it has arrived here.
  client_id uuid not null,
  collection_id bigint not null,
  item_id bigint not null check (item_id > 0),
  variant text check (char_length(variant) between 1 and 40),
  quantity integer not null check (quantity between 0 and 1000000),
  condition text check (condition in ('NM', 'LP', 'MP', 'HP', 'DMG')),
  language text check (language ~ '^[a-z]{2}(-[A-Z]{2})?$'),
  grading_company text check (grading_company ~ '^[a-z]{2,5}$'),
  grade_name text check (char_length(grade_name) between 1 and 100),
  grade_number double precision check (grade_number between 0 and 100),
  cert_number text check (char_length(cert_number) between 1 and 100),
  custom_value double precision check (custom_value between 0 and 1e12),
  custom_value_currency text check (custom_value_currency ~ '^[A-Z]{3}$'),
  value_modifier_percent double precision check (value_modifier_percent between -100 and 1e6),
  purchase_price double precision check (purchase_price between 0 and 1e12),
  purchase_price_currency text check (purchase_price_currency ~ '^[A-Z]{3}$'),
  purchase_date date,
  notes text check (char_length(notes) <= 2000),
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz not null default clock_timestamp(),
  deleted_at timestamptz,
  check (quantity > 0 or deleted_at is not null),
  unique (user_id, client_id),
  -- A copy can only lie in a list of its own user.
  foreign key (user_id, collection_id) references public.collections (user_id, id) on delete cascade
);
create index on public.collection_items (user_id, updated_at, id);
create index on public.collection_items (collection_id) where deleted_at is null;

alter table public.collections enable row level security;
create policy "own rows" on public.collections to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
create policy "what is gone stays gone" on public.collections as restrictive for update to authenticated
  using (deleted_at is null) with check (true);
grant select, insert (user_id, name, description, image, is_public),
  update (name, description, image, is_public, deleted_at) on public.collections to authenticated;
create trigger raise_updated_at before update on public.collections
  for each row execute function private.raise_updated_at();

alter table public.collection_items enable row level security;
create policy "own rows" on public.collection_items to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
create policy "what is gone stays gone" on public.collection_items as restrictive for update to authenticated
  using (deleted_at is null) with check (true);
grant select,
  insert (client_id, collection_id, item_id, variant, quantity, condition, language, grading_company, grade_name,
    grade_number, cert_number, custom_value, custom_value_currency, value_modifier_percent, purchase_price,
    purchase_price_currency, purchase_date, notes),
  update (collection_id, item_id, variant, quantity, condition, language, grading_company, grade_name,
    grade_number, cert_number, custom_value, custom_value_currency, value_modifier_percent, purchase_price,
    purchase_price_currency, purchase_date, notes, deleted_at)
  on public.collection_items to authenticated;
create trigger raise_updated_at before update on public.collection_items
  for each row execute function private.raise_updated_at();

-- The app knows by this code that it was the user's text.
create function private.refuse_text() returns trigger language plpgsql set search_path = '' as $$
begin
  raise exception 'This text is not allowed' using errcode = 'QZ001';
end $$;
create trigger refuse_text before insert or update on public.collections for each row
  when (new.name !~ '\S' or char_length(new.name) > 100 or char_length(new.description) > 500)
  execute function private.refuse_text();

-- The argument is how many living rows of the table one user may have, or a few more: counting them takes too long to
-- be done for every new row.
create function private.limit_rows() returns trigger language plpgsql set search_path = '' as $$
declare
  living bigint;
begin
  execute format('select count(*) from %I.%I where user_id = $1 and deleted_at is null', tg_table_schema, tg_table_name)
    into living using auth.uid();
  if living > tg_argv[0]::bigint then
    raise exception 'There is no room for more than % rows of %', tg_argv[0], tg_table_name using errcode = '54000';
  end if;
  return null;
end $$;
create trigger limit_rows after insert on public.collections for each row when (new.id % 10 = 0)
  execute function private.limit_rows(5000);
create trigger limit_rows after insert on public.collection_items for each row when (new.id % 1000 = 0)
  execute function private.limit_rows(250000);

create function private.empty_list() returns trigger language plpgsql set search_path = '' as $$
begin
  update public.collection_items set deleted_at = new.deleted_at
    where collection_id = new.id and deleted_at is null;
  return null;
end $$;
create trigger empty_list after update of deleted_at on public.collections for each row
  when (old.deleted_at is null and new.deleted_at is not null) execute function private.empty_list();

-- Writes rows of a list and answers them: a row that is new is added, a known one takes the columns that are given and
-- keeps the others, and one without copies is removed. Rows that are gone, or lie in another list by now, are left out.
-- As a single value, since a set of rows would be cut off at the most that one request may read.
create function public.upsert_collection_items(p_collection_id bigint, p_rows jsonb) returns json
  language plpgsql set search_path = '' as $$
declare
  -- By this list a few rows are found at once among all that the user has.
  ids uuid[] := array(select (row ->> 'client_id')::uuid from jsonb_array_elements(p_rows) as row);
  written json;
begin
  -- One request at a time for each list, so that two can't both find a row missing.
  perform from public.collections where id = p_collection_id and deleted_at is null for update;
  if not found then return '[]'; end if;

  with changes as (
    -- Of several changes of one row the last word on each column counts.
    select client_id, min(position) as place, jsonb_object_agg(key, value order by position) as given
    from jsonb_array_elements(p_rows) with ordinality as _ (row, position),
      lateral (select (row ->> 'client_id')::uuid as client_id) as named,
      lateral jsonb_each(row)
    group by client_id
  ), wanted as (
    select client_id, place, given || case when given ? 'grade' then jsonb_build_object(
      'grading_company', given #> '{grade,company}', 'grade_name', given #> '{grade,name}',
      'grade_number', given #> '{grade,number}', 'cert_number', given #> '{grade,cert}') else '{}' end as given
    from changes
  ), changed as (
    update public.collection_items as item set
      (item_id, variant, quantity, condition, language, grading_company, grade_name, grade_number, cert_number,
        custom_value, custom_value_currency, value_modifier_percent, purchase_price, purchase_price_currency,
        purchase_date, notes, deleted_at)
      = (select item_id, variant, quantity, condition, language, grading_company, grade_name, grade_number, cert_number,
          custom_value, custom_value_currency, value_modifier_percent, purchase_price, purchase_price_currency,
          purchase_date, notes, case when quantity = 0 then clock_timestamp() end
        from jsonb_populate_record(item, given))
    from wanted
    where item.client_id = wanted.client_id and item.client_id = any(ids)
      and collection_id = p_collection_id and deleted_at is null
    returning item.*
  ), added as (
    insert into public.collection_items (client_id, collection_id, item_id, variant, quantity, condition, language,
      grading_company, grade_name, grade_number, cert_number, custom_value, custom_value_currency,
      value_modifier_percent, purchase_price, purchase_price_currency, purchase_date, notes)
    select wanted.client_id, p_collection_id, item_id, variant, quantity, condition, language,
      grading_company, grade_name, grade_number, cert_number, custom_value, custom_value_currency,
      value_modifier_percent, purchase_price, purchase_price_currency, purchase_date, notes
    from wanted, jsonb_populate_record(null::public.collection_items, given)
    where quantity > 0
      and wanted.client_id not in (select client_id from public.collection_items where client_id = any(ids))
    order by place
    returning *
  )
  select coalesce(json_agg(row), '[]') into written
    from (select * from changed union all select * from added) as row;
  return written;
end $$;
grant execute on function public.upsert_collection_items to authenticated;

-- Answers the rows that lie in the new list now.
create function public.move_collection_items(p_from bigint, p_to bigint, p_client_ids uuid[]) returns json
  language plpgsql set search_path = '' as $$
declare
  moved json;
begin
  perform from public.collections where id = p_to and deleted_at is null for update;
  if not found then return '[]'; end if;
  with row as (
    update public.collection_items set collection_id = p_to
    where client_id = any(p_client_ids) and collection_id in (p_from, p_to) and deleted_at is null
    returning *
  )
  select coalesce(json_agg(row), '[]') into moved from row;
  return moved;
end $$;
grant execute on function public.move_collection_items to authenticated;
