/** The pictures that users give their lists, in the backend's storage. */
import { supabase } from '@app/lib/supabase';
import { recordErrorOnce } from '@app/utils/logs';

export const LIST_IMAGES_BUCKET = 'list-images';

const EXTENSIONS: Readonly<Record<string, string>> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/webp': 'webp',
  'image/gif': 'gif',
};

/** Returns what the list keeps as its image: the bucket and the path in it. */
export async function uploadListImage(userId: string, file: Blob, type = file.type): Promise<string> {
  const contentType = Object.hasOwn(EXTENSIONS, type) ? type : 'image/jpeg';
  const path = `${userId}/${Date.now()}.${EXTENSIONS[contentType]}`;
  const { storage } = await supabase();
  // Sent as bytes, since the storage prefers a file's own type to the one that is named here.
  const { error } = await storage
    .from(LIST_IMAGES_BUCKET)
    .upload(path, await file.arrayBuffer(), { contentType, upsert: false });
  if (error) throw error;
  return `${LIST_IMAGES_BUCKET}/${path}`;
}

/** In the background, and only what lies in the user's own folder. A picture that can't be removed stays. */
export function removeListImage(userId: string, stored: string): void {
  if (!userId || !stored.startsWith(`${LIST_IMAGES_BUCKET}/${userId}/`)) return;
  const path = stored.slice(LIST_IMAGES_BUCKET.length + 1);
  supabase()
    .then(({ storage }) => storage.from(LIST_IMAGES_BUCKET).remove([path]))
    .then(({ error }) => error && recordErrorOnce(error))
    .catch(recordErrorOnce);
}
