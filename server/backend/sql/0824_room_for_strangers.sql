-- What comes without an account has only so much room. When that is full, whoever has left most gives way, so that nobody
-- keeps the messages of others out. Senders are customers of an internet provider, and hashed.
create function private.keep_room() returns trigger language plpgsql set search_path = '' as $$
declare
  most constant bigint := tg_argv[0];
  place constant text := format('%I.%I', tg_table_schema, tg_table_name);
  too_many bigint;
begin
  execute format('select count(*) - $1 from %s', place) into too_many using most;
  if too_many > 0 then
    execute format('delete from %1$s where id in (select id from %1$s
      where sender = (select sender from %1$s group by sender order by count(*) desc limit 1)
      order by received_at desc limit $1)', place) using too_many;
  end if;
  return null;
end $$;

alter table private.messages add column sender text not null default '';
create trigger keep_room after insert on private.messages
  for each statement execute function private.keep_room(1000);

-- The procedure that adds them knows the sender only as a setting.
alter table private.tool_sessions
  add column sender text not null default coalesce(current_setting('request.sender', true), '');
create index on private.tool_sessions (sender);
create trigger keep_room after insert on private.tool_sessions
  for each statement execute function private.keep_room(50000);
