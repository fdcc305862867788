-- What the server works as once its database is up to date: the owner of all that is in it, and of nothing else on its
-- machine. Roles belong to the whole server, where another database may have brought it already.
do $$
begin
  if not exists (select from pg_roles where rolname = 'varnelle_server') then
    create role varnelle_server nologin noinherit;
  end if;
  grant anon, authenticated, service_role to varnelle_server;
end $$;

-- Gives that role what migrations have made, all of which the superuser owns at first.
create function migrations.hand_over() returns void language plpgsql set search_path = '' as $$
declare
  change text;
begin
  -- Servers that start at the same moment take turns, as they do with the migrations.
  perform pg_advisory_xact_lock(hashtextextended('migrations', 0));
  for change in
    with own as (
      select oid, nspname from pg_catalog.pg_namespace
      where nspname in ('auth', 'migrations', 'private', 'public', 'storage')
    ), server as (select oid from pg_catalog.pg_roles where rolname = 'varnelle_server')
    select format('schema %I', nspname) from pg_catalog.pg_namespace
      where oid in (select oid from own) and nspowner <> (select oid from server)
    union all
    -- What belongs to a table, such as the numbers of its rows, goes with it.
    select format('table %I.%I', nspname, relname) from pg_catalog.pg_class join own on own.oid = relnamespace
      where relkind in ('r', 'p', 'v', 'm') and relowner <> (select oid from server)
    union all
    select format('routine %s', proc.oid::regprocedure) from pg_catalog.pg_proc as proc join own on own.oid = pronamespace
      where proowner <> (select oid from server)
  loop
    execute format('alter %s owner to varnelle_server', change);
  end loop;
end $$;
