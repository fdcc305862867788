-- Counts one more, and answers false instead if it would be one too many within the time that began with the first.
create or replace function private.take_attempt(p_kind text, p_who text, p_most integer, p_span interval,
  p_now timestamptz default clock_timestamp()) returns boolean language plpgsql set search_path = '' as $$
declare
  is_taken boolean;
begin
  -- A clock that was set back ends a count as well, or the limit would hold until the clock has caught up. Of several that
  -- come at once, though, the first to be counted may have been the last to look at the clock.
  delete from private.attempts
    where kind = p_kind and who = p_who and (until <= p_now or since > p_now + interval '1 minute');
  insert into private.attempts as known values (p_kind, p_who, p_now, p_now + p_span, 1)
    on conflict (kind, who) do update set count = known.count + 1 where known.count < p_most;
  is_taken := found;
  -- Each one that comes takes two old ones with it, so that a flood of names leaves nothing behind.
  delete from private.attempts as old using (
    select kind, who from private.attempts where until <= p_now order by until limit 2 for update skip locked
  ) as expired where (old.kind, old.who) = (expired.kind, expired.who);
  return is_taken;
end $$;
