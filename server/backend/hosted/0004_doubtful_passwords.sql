-- The password of an account whose address isn't proved yet comes from whoever signed up last, and the code goes to the
-- address's owner. After a second sign-up these may be two people.
alter table auth.users add password_doubtful boolean not null default false;
