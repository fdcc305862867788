/**
 * The signed-in user's own social settings. A copy from the last time shows at once. Edits show before the backend has
 * them, and each field goes back by itself when its own edit fails.
 */
import { useSyncExternalStore } from 'react';
import { notify } from '@app/lib/notices';
import {
  fetchOwnSocial,
  recordSocialFault,
  setShowcase,
  updateOwnSocial,
  type OwnSocial,
  type OwnSocialChange,
  type ShowcaseItem,
} from '@app/services/social';
import { createSignal } from '@platform/signal';
import { readUserCache, writeUserCache } from './userCache';

type OwnSocialStatus = 'loading' | 'ready' | 'failed';

type Field = keyof OwnSocial;

export const OWN_SOCIAL_KEY_PREFIX = 'social.own.';

/** Defaults for fields that older cached settings lack. */
const DEFAULTS = {
  notifyNewFollower: true,
  notifyTradeMatch: true,
  notifyHighlights: true,
  notifyWeeklyRecap: true,
};

let userId: string | null = null;
/** The optimistic state that screens see: the confirmed values with the edits that are under way. */
let current: OwnSocial | null = null;
let confirmed: OwnSocial | null = null;
let status: OwnSocialStatus = 'loading';
/** Goes up with every reset, which makes answers to earlier requests stale. */
let generation = 0;
let isLoaded = false;
let pendingLoad: Promise<boolean> | undefined;
/** One write after another: two that overtake each other would leave the older value. */
let writes: Promise<unknown> = Promise.resolve();
let edits = 0;
/** The latest edit of each field that is still under way. */
const owners = new Map<Field, number>();
let changes = 0;
/** When each field was last confirmed, so that a read which began before can't bring back what it was. */
const marks = new Map<Field, number>();
const changed = createSignal();

export const getOwnSocial = (): OwnSocial | null => current;
export const getOwnSocialStatus = (): OwnSocialStatus => status;
export const ownSocialUid = (): string | null => userId;
export const isOwnSocialLoaded = (): boolean => isLoaded;
export const useOwnSocial = () => useSyncExternalStore(changed.subscribe, getOwnSocial);
export const useOwnSocialStatus = () => useSyncExternalStore(changed.subscribe, getOwnSocialStatus);

export function resetOwnSocial(): void {
  generation++;
  const hasNews = current !== null || status !== 'loading';
  userId = current = confirmed = null;
  status = 'loading';
  isLoaded = false;
  pendingLoad = undefined;
  owners.clear();
  marks.clear();
  if (hasNews) changed.emit();
}

function readOwn(id: string): OwnSocial | null {
  const own = readUserCache(OWN_SOCIAL_KEY_PREFIX, id)?.own;
  return own instanceof Object ? ({ ...DEFAULTS, ...own } as OwnSocial) : null;
}

function keepOwn(): void {
  if (userId && confirmed) writeUserCache(OWN_SOCIAL_KEY_PREFIX, userId, { own: confirmed });
}

/** True once the backend's values are here. Never fails. */
export function loadOwnSocial(id: string): Promise<boolean> {
  if (userId !== id) {
    resetOwnSocial();
    userId = id;
    current = confirmed = readOwn(id);
    if (current) changed.emit();
  }
  if (!pendingLoad) {
    const began = generation;
    pendingLoad = load(id, began, changes).finally(() => {
      if (began === generation) pendingLoad = undefined;
    });
  }
  return pendingLoad;
}

async function load(id: string, began: number, since: number): Promise<boolean> {
  if (status !== 'loading') {
    status = 'loading';
    changed.emit();
  }
  try {
    const read = await fetchOwnSocial(id);
    if (began !== generation) return false;
    const fieldsOf = (values: OwnSocial | null, isKept: (field: Field) => boolean) =>
      Object.fromEntries(Object.entries(values ?? {}).filter(([field]) => isKept(field as Field)));
    confirmed = { ...read, ...fieldsOf(confirmed, (field) => (marks.get(field) ?? 0) > since) };
    current = { ...confirmed, ...fieldsOf(current, (field) => owners.has(field)) };
    status = 'ready';
    isLoaded = true;
    keepOwn();
  } catch (error) {
    if (began !== generation) return false;
    recordSocialFault(error);
    status = 'failed';
  }
  changed.emit();
  return status === 'ready';
}

/** Never fails: the user is told when a value has gone back. */
export const setOwnSocial = (change: OwnSocialChange): Promise<void> =>
  edit(change, 'toasts:social.settingsFailed', async (me) => {
    await updateOwnSocial(me, change);
    return change;
  });

/** Like `setOwnSocial`, for the showcase, of which the backend keeps only what belongs there. */
export const setOwnShowcase = (showcase: readonly ShowcaseItem[]): Promise<void> =>
  edit({ showcase }, 'toasts:social.showcaseFailed', async () => ({ showcase: await setShowcase(showcase) }));

/** `write` returns what the backend has stored. */
async function edit(
  change: Partial<OwnSocial>,
  failure: string,
  write: (me: string) => Promise<Partial<OwnSocial>>,
): Promise<void> {
  const fields = Object.keys(change) as Field[];
  if (!userId || !current || !fields.length) return;
  const [began, me, edit] = [generation, userId, ++edits];
  for (const field of fields) owners.set(field, edit);
  show(change);
  let stored: Partial<OwnSocial> | undefined;
  try {
    const written = writes.then(() => write(me));
    writes = written.catch(() => {});
    stored = await written;
  } catch (error) {
    if (began === generation) recordSocialFault(error);
  }
  if (began !== generation) return;
  if (stored) {
    changes++;
    for (const field of fields) marks.set(field, changes);
    confirmed = { ...confirmed!, ...stored };
    keepOwn();
  }
  // Fields that a later edit has changed are settled by that edit.
  const own = fields.filter((field) => owners.get(field) === edit);
  for (const field of own) owners.delete(field);
  if (own.length) show(Object.fromEntries(own.map((field) => [field, confirmed![field]])));
  if (own.length && !stored) notify({ messageKey: failure }, 'error');
}

function show(values: Partial<OwnSocial>): void {
  current = { ...current!, ...values };
  changed.emit();
}

/** Takes over values that a procedure of the backend has already stored. */
export function setOwnSocialLocal(change: Partial<OwnSocial>): void {
  if (!userId || !current || !confirmed) return;
  changes++;
  for (const field of Object.keys(change) as Field[]) marks.set(field, changes);
  current = { ...current, ...change };
  confirmed = { ...confirmed, ...change };
  keepOwn();
  changed.emit();
}
