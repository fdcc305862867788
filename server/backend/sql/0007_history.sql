-- How copies were before they changed, so that a collection's worth can be told for any day. One state for each day is
-- enough: what a row was in between is never asked for.
create table public.collection_items_before (
  item_row_id bigint not null references public.collection_items on delete cascade,
  -- The state held up to then.
  until timestamptz not null,
  user_id uuid not null,
  collection_id bigint not null,
  item_id bigint not null,
  variant text,
  quantity integer not null,
  condition text,
  grading_company text,
  grade_name text,
  grade_number double precision,
  custom_value double precision,
  custom_value_currency text,
  value_modifier_percent double precision,
  primary key (item_row_id, until)
);
create index on public.collection_items_before (user_id);

alter table public.collection_items_before enable row level security;
create policy "see own" on public.collection_items_before for select to authenticated
  using (user_id = (select auth.uid()));
grant select on public.collection_items_before to authenticated;

create function private.remember_item() returns trigger language plpgsql security definer set search_path = '' as $$
begin
  insert into public.collection_items_before values (old.id, new.updated_at, old.user_id, old.collection_id, old.item_id,
    old.variant, old.quantity, old.condition, old.grading_company, old.grade_name, old.grade_number, old.custom_value,
    old.custom_value_currency, old.value_modifier_percent);
  return null;
end $$;
create trigger remember_item after update on public.collection_items for each row
  when ((old.updated_at at time zone 'UTC')::date < (new.updated_at at time zone 'UTC')::date)
  execute function private.remember_item();
