-- What the user has sold: the copies as they were in their list, and what they brought.

create table public.collection_sales (
  like public.collection_items including defaults including identity including constraints,
  acquired_at timestamptz,
  sold_price double precision not null check (sold_price between 0 and 1e12),
  sold_price_currency text not null check (sold_price_currency ~ '^[A-Z]{3}$'),
  fees double precision check (fees between 0 and 1e12),
  shipping double precision check (shipping between 0 and 1e12),
  venue text check (char_length(venue) <= 500),
  sold_date date not null,
  sold_note text check (char_length(sold_note) <= 2000),
  primary key (id),
  unique (user_id, client_id),
  foreign key (user_id) references public.users on delete cascade
);
-- The list that the copies came from may be gone.
alter table public.collection_sales alter collection_id drop not null;
create index on public.collection_sales (user_id, updated_at, id);

alter table public.collection_sales enable row level security;
create policy "own rows" on public.collection_sales to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
create policy "what is gone stays gone" on public.collection_sales as restrictive for update to authenticated
  using (deleted_at is null) with check (true);
grant select,
  insert (client_id, collection_id, item_id, variant, quantity, condition, language, grading_company, grade_name,
    grade_number, cert_number, custom_value, custom_value_currency, value_modifier_percent, purchase_price,
    purchase_price_currency, purchase_date, notes, acquired_at, sold_price, sold_price_currency, fees, shipping,
    venue, sold_date, sold_note),
  update (quantity, purchase_price, purchase_price_currency, purchase_date, notes, sold_price, sold_price_currency,
    fees, shipping, venue, sold_date, sold_note, deleted_at)
  on public.collection_sales to authenticated;
create trigger raise_updated_at before update on public.collection_sales
  for each row execute function private.raise_updated_at();
create trigger limit_rows after insert on public.collection_sales for each row when (new.id % 1000 = 0)
  execute function private.limit_rows(250000);

-- Takes copies out of a row and records their sale in one step. A row that is gone, or holds fewer copies by now, was
-- changed by another device. Without copies left there is no row to answer.
create function public.sell_collection_item(p_row_client_id uuid, p_sale jsonb) returns json
  language plpgsql set search_path = '' as $$
declare
  item public.collection_items;
  sold public.collection_sales := jsonb_populate_record(null::public.collection_sales, p_sale);
begin
  update public.collection_items
    set quantity = quantity - sold.quantity,
      deleted_at = case when quantity = sold.quantity then clock_timestamp() end
    where client_id = p_row_client_id and quantity >= sold.quantity and sold.quantity > 0 and deleted_at is null
    returning * into item;
  if not found then raise exception 'The copies are gone' using errcode = 'P0002'; end if;
  insert into public.collection_sales (client_id, collection_id, item_id, variant, quantity, condition, language,
    grading_company, grade_name, grade_number, cert_number, custom_value, custom_value_currency,
    value_modifier_percent, purchase_price, purchase_price_currency, purchase_date, notes, acquired_at,
    sold_price, sold_price_currency, fees, shipping, venue, sold_date, sold_note)
  values (sold.client_id, item.collection_id, item.item_id, item.variant, sold.quantity, item.condition, item.language,
    item.grading_company, item.grade_name, item.grade_number, item.cert_number, item.custom_value,
    item.custom_value_currency, item.value_modifier_percent, item.purchase_price, item.purchase_price_currency,
    item.purchase_date, item.notes, item.created_at,
    sold.sold_price, sold.sold_price_currency, sold.fees, sold.shipping, sold.venue, sold.sold_date, sold.sold_note)
  returning * into sold;
  return json_build_object('sale', sold, 'row', case when item.deleted_at is null then to_json(item) end);
end $$;
grant execute on function public.sell_collection_item to authenticated;

-- Changes the columns that are given.
create function public.update_collection_sale(p_client_id uuid, p_patch jsonb) returns public.collection_sales
  language plpgsql set search_path = '' as $$
declare
  changed public.collection_sales;
begin
  update public.collection_sales as sale set
    (quantity, purchase_price, purchase_price_currency, purchase_date, notes, sold_price, sold_price_currency, fees,
      shipping, venue, sold_date, sold_note)
    = (select quantity, purchase_price, purchase_price_currency, purchase_date, notes, sold_price, sold_price_currency,
        fees, shipping, venue, sold_date, sold_note from jsonb_populate_record(sale, p_patch))
    where client_id = p_client_id and deleted_at is null
    returning * into changed;
  if not found then raise exception 'The sale is gone' using errcode = 'P0002'; end if;
  return changed;
end $$;
grant execute on function public.update_collection_sale to authenticated;

-- Turns a sale back into copies, as a new row of the list.
create function public.return_collection_sale(p_client_id uuid, p_collection_id bigint, p_row_client_id uuid)
  returns json language plpgsql set search_path = '' as $$
declare
  sold public.collection_sales;
  item public.collection_items;
begin
  perform from public.collections where id = p_collection_id and deleted_at is null for update;
  if not found then raise exception 'The list is gone' using errcode = 'P0002'; end if;
  update public.collection_sales set deleted_at = clock_timestamp()
    where client_id = p_client_id and deleted_at is null returning * into sold;
  if not found then raise exception 'The sale is gone' using errcode = 'P0002'; end if;
  insert into public.collection_items (client_id, collection_id, item_id, variant, quantity, condition, language,
    grading_company, grade_name, grade_number, cert_number, custom_value, custom_value_currency,
    value_modifier_percent, purchase_price, purchase_price_currency, purchase_date, notes)
  values (p_row_client_id, p_collection_id, sold.item_id, sold.variant, sold.quantity, sold.condition, sold.language,
    sold.grading_company, sold.grade_name, sold.grade_number, sold.cert_number, sold.custom_value,
    sold.custom_value_currency, sold.value_modifier_percent, sold.purchase_price, sold.purchase_price_currency,
    sold.purchase_date, sold.notes)
  returning * into item;
  return json_build_object('sale', sold, 'row', item);
end $$;
grant execute on function public.return_collection_sale to authenticated;

create function public.delete_collection_sales(p_client_ids uuid[]) returns json
  language sql set search_path = '' as $$
  with row as (
    update public.collection_sales set deleted_at = clock_timestamp()
    where client_id = any(p_client_ids) and deleted_at is null returning *
  )
  select coalesce(json_agg(row), '[]') from row;
$$;
grant execute on function public.delete_collection_sales to authenticated;
