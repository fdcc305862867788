/** The key with which home-screen widgets read the user's collection, without a session of their own. */
import { supabase } from '@app/lib/supabase';
import { removeLegacyCardIndex } from './legacyCardIndex';
import { refreshAllWidgets } from './refresh';
import { widgetStorage } from './storage';

/**
 * How often the user has changed, and how often a key was asked for or renewed. An answer that belongs to an earlier
 * count has come too late, and is thrown away.
 */
let userGeneration = 0;
let requestGeneration = 0;

async function fetchToken(procedure: 'get_or_create_widget_token' | 'rotate_widget_token') {
  const generations = [userGeneration, requestGeneration];
  const client = await supabase();
  const { data, error } = await client.rpc(procedure);
  const isCurrent = generations[0] === userGeneration && generations[1] === requestGeneration;
  return !error && typeof data === 'string' && data && isCurrent ? data : null;
}

/** The signed-in user's key; null when none has come for them. */
export async function ensureWidgetToken(userId: string): Promise<string | null> {
  requestGeneration++;
  try {
    const token = await fetchToken('get_or_create_widget_token');
    if (token === null) return null;
    widgetStorage.setToken(token);
    widgetStorage.setTokenUserId(userId);
    return token;
  } catch {
    return null;
  }
}

/** A new key in place of the old one. False when there is none: the old one then goes on to work. */
export async function rotateWidgetToken(): Promise<boolean> {
  try {
    const token = await fetchToken('rotate_widget_token');
    if (token === null) return false;
    // Makes requests that are under way stale, since they may still bring the old key.
    requestGeneration++;
    widgetStorage.setToken(token);
    refreshAllWidgets();
    return true;
  } catch {
    return false;
  }
}

/** Forgets everything that the widgets know of the user. */
export function clearUserScoped(): void {
  userGeneration++;
  requestGeneration++;
  widgetStorage.setToken(null);
  widgetStorage.setTokenUserId(null);
  widgetStorage.clearPayloads();
  removeLegacyCardIndex(true);
}
