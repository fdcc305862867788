// Makes one role the owner of the whole database, whoever the server logs in as: hosts give nobody a superuser, and who
// logs in tomorrow may be somebody else.
import type { CannotStart } from '../../settings.js';
import type { Transact } from '../database.ts';

/** The role that owns the content of the database and has no rights beyond it. */
export const OWNER = 'varnelle_server';

/**
 * Lists the statements that are still to be run before the server can work as the owner. Roles belong to the whole
 * PostgreSQL server, where another database may have brought them already.
 */
const MISSING = `
  with roles as (
    select name, oid from unnest(array['anon', 'authenticated', 'service_role', '${OWNER}']) as name
    left join pg_roles on rolname = name
  ), owner as (
    select oid from roles where name = '${OWNER}' and oid is not null
  ), schemas as (
    select oid, nspname, nspowner from pg_namespace
    where nspname in ('auth', 'migrations', 'private', 'public', 'storage')
  ), extensions as (
    select classid, objid from pg_depend where deptype = 'e'
  ), former_owners as (
    select distinct defaclrole::regrole as name from pg_default_acl, aclexplode(defaclacl)
    where grantee in (select oid from roles where name = 'service_role')
      and defaclrole not in (select oid from owner) and pg_has_role(defaclrole, 'usage')
  )
  select format('create role %I nologin noinherit', name) as statement from roles where oid is null
  union all
  -- With the option, since a migration grants them once more.
  select format('grant %I to ${OWNER} with admin option', name) from roles
    where name <> '${OWNER}' and not exists (
      select from owner where pg_has_role(owner.oid, roles.oid, 'member with admin option'))
  union all
  select format('grant ${OWNER} to %I', current_user) where not exists (
    select from owner where pg_has_role(oid,
      case when current_setting('server_version_num')::int < 160000 then 'member' else 'set' end))
  union all
  select format('grant create on database %I to ${OWNER}', current_database())
    where not exists (select from owner where has_database_privilege(oid, current_database(), 'create'))
  union all
  select format('alter schema %I owner to ${OWNER}', nspname) from schemas
    where nspowner not in (select oid from owner)
  union all
  -- What belongs to a table, such as the numbers of its rows, goes with it.
  select format('alter table %s owner to ${OWNER}', pg_class.oid::regclass)
    from pg_class join schemas on schemas.oid = relnamespace
    where relkind in ('r', 'p', 'v', 'm') and relowner not in (select oid from owner)
      and ('pg_class'::regclass, pg_class.oid) not in (select * from extensions)
  union all
  select format('alter routine %s owner to ${OWNER}', pg_proc.oid::regprocedure)
    from pg_proc join schemas on schemas.oid = pronamespace
    where proowner not in (select oid from owner)
      and ('pg_proc'::regclass, pg_proc.oid) not in (select * from extensions)
  union all
  -- What a former owner would make is no longer told apart. Elsewhere a dump that speaks of it can't be restored.
  select format('alter default privileges for role %s %s', name, change) from former_owners, unnest(array[
    'in schema public revoke all on tables from service_role',
    'in schema public revoke all on sequences from service_role',
    'in schema public revoke all on functions from service_role',
    'grant execute on functions to public']) as change`;

/** Servers that start at the same moment, on this database or another one, get in each other's way. */
const ATTEMPTS = 5;

/** Throws a refusal with the statements that the user isn't allowed to run. */
export async function makeOwner(transact: Transact, refuse: (reason: string) => CannotStart): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    const { rows } = await transact((transaction) => transaction.query<{ statement: string }>(MISSING));
    if (!rows.length) return;
    const statements = rows.map(({ statement }) => statement);
    // Without the roles, all rights and policies are left out of what is restored from a dump.
    const isFilled = statements.includes(`alter schema migrations owner to ${OWNER}`);
    if (isFilled && statements.includes('create role anon nologin noinherit')) {
      const roles = statements.filter((text) => /^(create role|grant varnelle_server to) /.test(text));
      throw refuse(
        `has lost all rights, since there were no roles for them when it was restored. Run this and restore it once more, into an empty database: ${roles.join('; ')}`,
      );
    }
    if (attempt > ATTEMPTS) {
      throw refuse(
        `needs what its user may not do. An administrator runs in it once: ${statements.join('; ')}`,
      );
    }
    // Whatever goes wrong, the next look tells what is still missing.
    await transact((transaction) => transaction.exec(statements.join('; '))).catch(() => {});
  }
}
