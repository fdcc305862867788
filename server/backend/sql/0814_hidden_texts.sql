-- What moderators have hidden stays hidden for as long as its owner uses it: changed and changed back, with another
-- description, or in a new list. Addresses of pictures are texts, too.
create table private.hidden_texts (
  user_id uuid not null references public.users on delete cascade,
  text text not null,
  primary key (user_id, text)
);

-- Without empty ones, and without what tells no two of them apart.
create function private.told_apart(texts text[]) returns setof text language sql immutable set search_path = '' as $$
  select distinct lower(btrim(text)) from unnest(texts) as text where btrim(text) <> '';
$$;

-- Answers whether the texts are to be hidden, after a change of them or of the moderators' mind.
create function private.stays_hidden(owner uuid, was_hidden boolean, is_hidden boolean, former text[], texts text[])
  returns boolean language plpgsql set search_path = '' as $$
begin
  if is_hidden and not was_hidden then
    insert into private.hidden_texts select owner, text from private.told_apart(texts) as text on conflict do nothing;
  elsif was_hidden and not is_hidden then
    delete from private.hidden_texts where user_id = owner and text in (select private.told_apart(texts));
  elsif texts is distinct from former then
    return exists (select from private.hidden_texts where user_id = owner and text in (select private.told_apart(texts)));
  end if;
  return is_hidden;
end $$;

insert into private.hidden_texts
  select id, private.told_apart(array[username]) from public.users where mod_hide_username
  union select id, private.told_apart(array[image]) from public.users where mod_hide_avatar
  union select user_id, private.told_apart(array[name, description]) from public.collections where mod_hide_text
  union select user_id, private.told_apart(array[image]) from public.collections where mod_hide_image
  union select user_id, private.told_apart(array[name]) from public.watchlists where mod_hide_text;

create or replace function private.lift_moderation() returns trigger
  language plpgsql security definer set search_path = '' as $$
begin
  new.mod_hide_username := private.stays_hidden(new.id, old.mod_hide_username, new.mod_hide_username,
    array[old.username], array[new.username]);
  new.mod_hide_avatar := private.stays_hidden(new.id, old.mod_hide_avatar, new.mod_hide_avatar,
    array[old.image], array[new.image]);
  return new;
end $$;
drop trigger lift_moderation on public.users;
create trigger lift_moderation before update of username, image, mod_hide_username, mod_hide_avatar on public.users
  for each row execute function private.lift_moderation();

create or replace function private.lift_list_moderation() returns trigger
  language plpgsql security definer set search_path = '' as $$
begin
  new.mod_hide_text := private.stays_hidden(new.user_id, coalesce(old.mod_hide_text, false), new.mod_hide_text,
    array[old.name, old.description], array[new.name, new.description]);
  new.mod_hide_image := private.stays_hidden(new.user_id, coalesce(old.mod_hide_image, false), new.mod_hide_image,
    array[old.image], array[new.image]);
  return new;
end $$;
drop trigger lift_moderation on public.collections;
create trigger lift_moderation before insert or update of name, description, image, mod_hide_text, mod_hide_image
  on public.collections for each row execute function private.lift_list_moderation();

create or replace function private.lift_watchlist_moderation() returns trigger
  language plpgsql security definer set search_path = '' as $$
begin
  new.mod_hide_text := private.stays_hidden(new.user_id, coalesce(old.mod_hide_text, false), new.mod_hide_text,
    array[old.name], array[new.name]);
  return new;
end $$;
drop trigger lift_moderation on public.watchlists;
create trigger lift_moderation before insert or update of name, mod_hide_text on public.watchlists
  for each row execute function private.lift_watchlist_moderation();
