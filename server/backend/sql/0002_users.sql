create table public.users (
  id uuid primary key references auth.users on delete cascade,
  username text check (username ~ '^[A-Za-z0-9_-]{5,30}$'),
  image text,
  currency text check (currency ~ '^[A-Z]{3}$'),
  review_opted_out boolean not null default false,
  -- What is known of the account that the same person had in the app's older generation.
  legacy_created_at timestamptz,
  legacy_checked_at timestamptz,
  legacy_email_verified boolean,
  firebase_uid text unique,
  v3_migrated_at timestamptz,
  v3_migration_status text,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz not null default clock_timestamp()
);
create unique index users_username on public.users (lower(username));

alter table public.users enable row level security;
create policy "own row" on public.users to authenticated
  using (id = (select auth.uid())) with check (id = (select auth.uid()));
grant select on public.users to authenticated;
grant update (image, currency, review_opted_out) on public.users to authenticated;

create trigger raise_updated_at before update on public.users
  for each row execute function private.raise_updated_at();

create function private.add_user() returns trigger language plpgsql security definer set search_path = '' as $$
begin
  insert into public.users (id) values (new.id);
  return new;
end $$;
create trigger add_user after insert on auth.users for each row execute function private.add_user();
