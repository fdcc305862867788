-- Pictures that users upload: everyone may see them, and each user adds and removes those in the own folder. Nobody
-- may replace one, so that an address always shows the same picture and can be kept for good.
insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types) values
  ('avatars', 'avatars', true, 5242880, '{image/jpeg,image/png,image/webp}'),
  ('list-images', 'list-images', true, 5242880, '{image/jpeg,image/png,image/webp,image/gif}');

create policy "see own images" on storage.objects for select to authenticated
  using (bucket_id in ('avatars', 'list-images') and (storage.foldername(name))[1] = (select auth.uid())::text);
create policy "add own images" on storage.objects for insert to authenticated
  with check (bucket_id in ('avatars', 'list-images') and (storage.foldername(name))[1] = (select auth.uid())::text);
create policy "remove own images" on storage.objects for delete to authenticated
  using (bucket_id in ('avatars', 'list-images') and (storage.foldername(name))[1] = (select auth.uid())::text);
