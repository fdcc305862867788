-- Since when each edition of the catalogue is out, in microseconds since the epoch. A phone that knows an edition fetches
-- only what has changed since, from whichever server.
create table private.catalogue_editions (
  edition integer primary key,
  since bigint not null
);
