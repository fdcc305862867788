import { supabase } from '@app/lib/supabase';
import { recordErrorOnce } from '@app/utils/logs';
import { fieldsOf } from '@app/utils/validation';

const BUCKET = 'avatars';

const EXTENSIONS: Readonly<Record<string, string>> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/webp': 'webp',
};

/** Returns what the account keeps as its photo. When anything fails, the former photo is still the account's. */
export async function uploadAvatar(userId: string, file: Blob): Promise<string> {
  const extension = EXTENSIONS[file.type];
  if (!extension) throw new Error(`Unsupported avatar type ${file.type}`);
  const client = await supabase();
  const photos = client.storage.from(BUCKET);
  const former = await client.from('users').select('image').eq('id', userId).maybeSingle();
  if (former.error) recordErrorOnce(former.error);

  const path = `${userId}/${Date.now()}.${extension}`;
  // Sent as bytes, since the storage prefers a file's own type to the one that is named here.
  const uploaded = await photos.upload(path, await file.arrayBuffer(), {
    contentType: file.type,
    upsert: false,
  });
  if (uploaded.error) throw uploaded.error;

  const image = `${BUCKET}/${path}`;
  const { error } = await client.from('users').update({ image }).eq('id', userId);
  if (error) {
    await photos.remove([path]);
    throw error;
  }
  const formerImage = fieldsOf(former.data).image;
  if (typeof formerImage === 'string' && formerImage.startsWith(`${BUCKET}/${userId}/`))
    photos.remove([formerImage.slice(BUCKET.length + 1)]).catch(() => {});
  return image;
}
