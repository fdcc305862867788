// A collector's device: the app's store with all its workers, but no screens.
import { syncUserData } from '@app/actions/collectionActions';
import { requestLogin } from '@app/actions/loginActions';
import { getWriterDb } from '@app/lib/catalog/db';
import { dismissNotice } from '@app/lib/notices';
import { getNotices, subscribeNotices } from '@app/lib/notices/queue';
import { supabase } from '@app/lib/supabase';
import { getSyncState } from '@app/lib/userData/reads';
import { uploadListImage } from '@app/services/listImages';
import { startWorkers, store } from '@app/store';
import type { AppAction } from '@app/store/handle';
import { persistor } from '@app/store/persistence';
import { aliasOf, hasUnsettledWrites } from '@app/store/sync/pending';
import { randomFrom } from '../../random';
import { anyCommand, ITEMS } from './commands';
import { backendState, localState, type State } from './state';

export { backendState, localState, store };

/** What a command made of a thing on the device: it was shown as done. */
export interface Claim {
  command: string;
  thing: string;
  before: State[string] | null;
  after: State[string] | null;
}

const pictures: string[] = [];

/** Where notices are kept: the user has read them, even if the page dies right after. */
const TOLD = 'told';
const readTold = () => JSON.parse(localStorage.getItem(TOLD) ?? '[]') as string[];

/** Keys of the texts since the last call that tell of something that went wrong. */
export function takeNotices(): string[] {
  const told = readTold();
  localStorage.removeItem(TOLD);
  return told;
}

let lastRead = -1;
function readNotices(): void {
  for (const notice of getNotices().queue.filter(({ id }) => id > lastRead)) {
    lastRead = notice.id;
    if (notice.type === 'text' && notice.kind !== 'success') {
      const text = typeof notice.message === 'string' ? notice.message : notice.message.messageKey;
      localStorage.setItem(TOLD, JSON.stringify([...readTold(), text]));
    }
    // It would swallow the next one of the same text.
    queueMicrotask(() => dismissNotice(notice.id));
  }
}
subscribeNotices(readNotices);
readNotices();
persistor.resume();
await startWorkers();

export async function signIn(email: string, password: string): Promise<string> {
  const { auth } = await supabase();
  const kept = (await auth.getSession()).data.session?.user.id;
  const uid = kept ?? (await auth.signInWithPassword({ email, password })).data.user!.id;
  store.dispatch(requestLogin({ uid, username: 'ann' }));
  return uid;
}

/** Cards that can be added in bulk. */
export async function makeCards(): Promise<void> {
  const writer = await getWriterDb();
  for (const id of ITEMS)
    await writer.run(
      `INSERT OR IGNORE INTO items (id, category_id, name, variants) VALUES (?, 3, 'Card', '["n","h"]')`,
      [Number(id)],
    );
}

/** Carries out so many commands, and answers what each of them changed. */
export async function act(seed: number, count: number): Promise<Claim[]> {
  const random = randomFrom(seed);
  const claims: Claim[] = [];
  for (let done = 0; done < count; done++) {
    if (random(12) === 0) await addPicture();
    const command = anyCommand(random, pictures);
    const before = localState();
    await carryOut(command);
    claims.push(...claimsOf(command.type, before, localState()));
    if (random(3) === 0) await new Promise((resolve) => setTimeout(resolve, random(30)));
  }
  return claims;
}

/** Those that answer have to ask the catalogue first; all others are done when their dispatch returns. */
async function carryOut(command: AppAction): Promise<void> {
  if (!('callback' in command)) return void store.dispatch(command);
  await new Promise<void>((callback) => void store.dispatch({ ...command, callback }));
}

const claimsOf = (command: string, before: State, after: State): Claim[] =>
  [...new Set([...Object.keys(before), ...Object.keys(after)])]
    .map((thing) => ({ command, thing, before: before[thing] ?? null, after: after[thing] ?? null }))
    .filter((claim) => JSON.stringify(claim.before) !== JSON.stringify(claim.after));

async function addPicture(): Promise<void> {
  const { uid } = store.getState().loginReducer;
  try {
    pictures.push(await uploadListImage(uid!, new Blob(['a picture'], { type: 'image/png' })));
  } catch {
    // The network is as bad for pictures as for all else.
  }
}

export const isReady = (): boolean => getSyncState().lastSyncedAt !== null;

export const isSettled = (): boolean => !hasUnsettledWrites();

/** The claims under the ids that the backend has since given. */
export function numbered(claims: readonly Claim[]): Claim[] {
  const fieldsOf = (fields: State[string] | null) =>
    fields &&
    Object.fromEntries(
      Object.entries(fields).map(([column, value]) => {
        const isContainer = column === 'collection_id' || column === 'watchlist_id' || column === 'id';
        return [column, isContainer && value !== null ? Number(aliasOf(String(value))) : value];
      }),
    );
  return claims.map(({ command, thing, before, after }) => {
    const [kind, id] = thing.split(' ') as [string, string];
    return { command, thing: `${kind} ${aliasOf(id)}`, before: fieldsOf(before), after: fieldsOf(after) };
  });
}

export const sync = (): Promise<void> =>
  new Promise((resolve) => void store.dispatch(syncUserData('pull', resolve)));
