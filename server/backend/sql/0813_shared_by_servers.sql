-- What all servers of one database need at hand. A server with a database of its own keeps both in its folder instead.
create table private.signing_keys (
  name text primary key,
  key bytea not null
);

-- The bytes of stored files. Uncompressed, so that any piece of one can be read by itself.
create table storage.contents (
  version text primary key,
  bytes bytea not null,
  added_at timestamptz not null default now()
);
alter table storage.contents alter bytes set storage external;
