// A collector's device: the app's store with all its workers, but no screens.
import { syncUserData, type BulkAnswer } from '@app/actions/collectionActions';
import { requestLogin } from '@app/actions/loginActions';
import { getWriterDb } from '@app/lib/catalog/db';
import { supabase } from '@app/lib/supabase';
import { subscribeUserData } from '@app/lib/userData/changes';
import { getSyncState } from '@app/lib/userData/reads';
import { uploadListImage } from '@app/services/listImages';
import { startWorkers, store } from '@app/store';
import type { AppAction } from '@app/store/handle';
import { persistor } from '@app/store/persistence';
import { randomFrom } from '../../support/random';
import { anyCommands, ITEMS } from './commands';
import { followDeadPages, isSettled, noteDeed, realTime, takeDeeds, unheard } from './diary';
import { backendState, localState } from './state';

export { backendState, followDeadPages, isSettled, localState, store, takeDeeds };

const pictures: string[] = [];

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
      `INSERT OR IGNORE INTO items (id, category_id, name, variants) VALUES (?, 3, ?, '["n","h"]')`,
      [Number(id), `Card ${id}`],
    );
}

/** Runs so many commands, and returns their names. */
export async function act(seed: number, count: number): Promise<string[]> {
  const random = randomFrom(seed);
  const names: string[] = [];
  while (names.length < count) {
    if (random(12) === 0) await addPicture();
    for (const command of anyCommands(random, pictures)) {
      // Also after those that are done: the diary notes the end of each before the next one queues up.
      await (ASK_THE_CATALOGUE.includes(command.type) ? carryOutLater(command) : carryOut(command));
      names.push(command.type);
    }
    if (random(3) === 0) await new Promise((resolve) => setTimeout(resolve, random(30)));
  }
  return names;
}

/** All others are done when their dispatch returns. */
const ASK_THE_CATALOGUE = [
  'BULK_ADD_TO_LIST_SAGA',
  'BULK_ADD_TO_NEW_LIST_SAGA',
  'ADD_TO_LIST_BULK_2025_SAGA',
];

function carryOut(command: AppAction): void {
  const [start, before] = [realTime(), localState()];
  unheard(() => store.dispatch(command));
  noteDeed(command, start, before, localState());
}

/** Syncs and failures change the data meanwhile: only the last change before the answer is the command's. */
function carryOutLater(command: AppAction): Promise<void> {
  const start = realTime();
  let after = localState();
  let before = after;
  const leave = subscribeUserData(() => ([before, after] = [after, localState()]));
  return new Promise((resolve) => {
    const callback = (answer: BulkAnswer) => {
      leave();
      if (answer === 'Success') noteDeed(command, start, before, after);
      resolve();
    };
    store.dispatch({ ...command, callback });
  });
}

async function addPicture(): Promise<void> {
  const { uid } = store.getState().loginReducer;
  try {
    pictures.push(await uploadListImage(uid!, new Blob(['a picture'], { type: 'image/png' })));
  } catch {
    // The network is as bad for pictures as for all else.
  }
}

export const isReady = (): boolean => getSyncState().lastSyncedAt !== null;

export const sync = (): Promise<void> =>
  new Promise((resolve) => void store.dispatch(syncUserData('pull', resolve)));
