-- Messages to the makers until they have been mailed. One that is being mailed right now is left alone by other servers,
-- and mailed again when it is still there a while later.
create table private.messages (
  id bigint generated always as identity primary key,
  subject text not null,
  text text not null,
  received_at timestamptz not null default clock_timestamp(),
  taken_until timestamptz not null default '-infinity'
);

create index on private.tool_sessions (received_at);

-- Answers how many were new: a device sends again what it got no answer for. Reports are kept for 90 days.
create or replace function public.report_tool_sessions(p_rows jsonb) returns integer
  language plpgsql security definer set search_path = '' as $$
declare
  added integer;
begin
  if jsonb_typeof(p_rows) is distinct from 'array' or jsonb_array_length(p_rows) > 20 then
    raise exception 'Up to 20 sessions can be reported at once' using errcode = '22023';
  end if;
  insert into private.tool_sessions (id, started_at, install_id, tool, mode, end_reason, platform, os_version,
    device_model, app_version, build, active_ms, paused_ms, idle_ms, schema_v, stats)
  select id, started_at, install_id, tool, mode, end_reason, platform, os_version, device_model, app_version, build,
    active_ms, paused_ms, idle_ms, schema_v, stats
  from jsonb_populate_recordset(null::private.tool_sessions, p_rows)
  on conflict (id) do nothing;
  get diagnostics added = row_count;
  -- More than came, so that a crowd of them goes as well.
  delete from private.tool_sessions where id in (
    select id from private.tool_sessions where received_at < now() - interval '90 days'
    order by received_at limit 100 for update skip locked);
  return added;
end $$;
