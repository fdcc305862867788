-- The address that a user wants instead of the present one, until both have been proved.
alter table auth.users add column email_change text;
