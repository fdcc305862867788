-- Copies from older accounts were brought over with the printing codes of that time, or with none, so that they had no
-- price. The service translates them, since only the card-data service knows which printings a card has.
alter table private.older_accounts add column are_printings_translated boolean not null default false;
