-- Opened by a code for a forgotten password: whoever holds such a session has just read mail at the account's address.
alter table auth.sessions add column by_recovery boolean not null default false;
