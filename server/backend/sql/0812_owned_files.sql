-- A picture that is added while its owner's account is deleted would stay for good, with nobody who could remove it: one
-- of the two waits for the other.
create function private.hold_owner() returns trigger language plpgsql security definer set search_path = '' as $$
begin
  perform from public.users where id::text = new.owner_id for key share;
  if not found then raise exception 'The account is gone' using errcode = '42501'; end if;
  return new;
end $$;
create trigger hold_owner before insert on storage.objects for each row execute function private.hold_owner();
