-- The list that a new account begins with. An app that was closed before it got the answer asks again, and gets the
-- same one.
create function public.create_first_collection(p_name text) returns public.collections
  language plpgsql set search_path = '' as $$
declare
  list public.collections;
begin
  -- One after the other, so that the second finds what the first has made.
  perform pg_advisory_xact_lock(hashtextextended('first list of ' || auth.uid(), 0));
  select * into list from public.collections
    where user_id = auth.uid() and deleted_at is null order by id limit 1;
  if found then return list; end if;
  insert into public.collections (name) values (p_name) returning * into list;
  return list;
end $$;
grant execute on function public.create_first_collection to authenticated;
