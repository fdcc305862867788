-- A new table or function is out of reach until its own migration grants it.
alter default privileges in schema public revoke all on tables from anon, authenticated;
alter default privileges in schema public revoke all on sequences from anon, authenticated;
alter default privileges in schema public revoke all on functions from anon, authenticated;
alter default privileges revoke execute on functions from public;

-- Functions that nobody calls from outside: only those in public can be.
create schema private;

-- Devices fetch what changed since the latest updated_at that they know. So each change must raise it, also when the
-- clock has not moved on or was set back.
create function private.raise_updated_at() returns trigger language plpgsql set search_path = '' as $$
begin
  new.updated_at := greatest(clock_timestamp(), old.updated_at + interval '1 microsecond');
  return new;
end $$;
