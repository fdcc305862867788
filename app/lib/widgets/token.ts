/** The key with which home-screen widgets read the user's collection, without a session of their own. */
import { keyValueStore } from '@platform/keyValue';
import { supabase } from '@app/lib/supabase';
import { sessionUserId } from '@app/services/profile';

/** A new key in place of the old one. False when there is none: the old one then goes on to work. */
export async function rotateWidgetToken(): Promise<boolean> {
  try {
    const userId = await sessionUserId();
    const client = await supabase();
    const { data, error } = await client.rpc('rotate_widget_token');
    if (error || typeof data !== 'string' || !data || (await sessionUserId()) !== userId) return false;
    keyValueStore('widgets').set('token', data);
    return true;
  } catch {
    return false;
  }
}
