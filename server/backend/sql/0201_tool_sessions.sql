-- How the camera tools are used. Nobody is named: reports come without a session, and nobody reads them from outside.
create table private.tool_sessions (
  id uuid primary key,
  received_at timestamptz not null default now(),
  started_at timestamptz not null,
  install_id uuid not null,
  tool text not null check (tool in ('scanner', 'centering')),
  mode text not null check (length(mode) between 1 and 32),
  end_reason text not null check (length(end_reason) between 1 and 32),
  platform text not null check (length(platform) between 1 and 16),
  os_version text not null check (length(os_version) between 1 and 32),
  device_model text not null check (length(device_model) between 1 and 64),
  app_version text not null check (length(app_version) between 1 and 32),
  build integer not null check (build between 0 and 999999999),
  active_ms integer not null check (active_ms between 0 and 86400000),
  paused_ms integer not null check (paused_ms between 0 and 86400000),
  idle_ms integer not null check (idle_ms between 0 and 86400000),
  schema_v integer not null check (schema_v >= 1),
  stats jsonb not null check (jsonb_typeof(stats) = 'object' and length(stats::text) <= 8000)
);

-- Answers how many were new: a device sends again what it got no answer for.
create function public.report_tool_sessions(p_rows jsonb) returns integer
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
  return added;
end $$;
grant execute on function public.report_tool_sessions to anon, authenticated;
