-- A list is hidden for its name or for its description. The other one stays in use, and a list that has nothing else is
-- shown. Whoever hides it names the part as a setting; without one, both are meant.
create or replace function private.lift_list_moderation() returns trigger
  language plpgsql security definer set search_path = '' as $$
begin
  new.mod_hide_text := private.stays_hidden(new.user_id, coalesce(old.mod_hide_text, false), new.mod_hide_text,
    array[old.name, old.description],
    case current_setting('moderation.part', true)
      when 'name' then array[new.name] when 'description' then array[new.description]
      else array[new.name, new.description] end);
  new.mod_hide_image := private.stays_hidden(new.user_id, coalesce(old.mod_hide_image, false), new.mod_hide_image,
    array[old.image], array[new.image]);
  return new;
end $$;
