// A collector's device: the app's store with all its workers, but no screens.
import { syncUserData, type BulkAnswer } from '@app/actions/collectionActions';
import { requestLogin } from '@app/actions/loginActions';
import { getWriterDb } from '@app/lib/catalog/db';
import { onlineOrRefuse } from '@app/lib/network';
import { supabase } from '@app/lib/supabase';
import { subscribeUserData } from '@app/lib/userData/changes';
import { getSyncState } from '@app/lib/userData/reads';
import { uploadListImage } from '@app/services/listImages';
import { startWorkers, store } from '@app/store';
import type { AppAction } from '@app/store/handle';
import { persistor } from '@app/store/persistence';
import { randomFrom } from '../../support/random';
import { anyCommands, ITEMS } from './commands';
import {
  finishEarlierPages,
  isSettled,
  logCommand,
  realTime,
  takeFinishedCommands,
  ignoringNotices,
} from './commandLog';
import { backendState, localState } from './state';

export { backendState, finishEarlierPages, isSettled, localState, store, takeFinishedCommands };

/** The head of a picture of one pixel, which is all that the backend reads. */
const PICTURE = 'GIF89a\x01\0\x01\0\0\0\0,\0\0\0\0\x01\0\x01\0';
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

/** Fills the catalogue with cards, which bulk commands look up. */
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
      names.push(command.type);
      if (!onlineOrRefuse()) continue;
      // The await lets the log queue its own job before the next command is sent.
      await (ASK_THE_CATALOGUE.includes(command.type) ? carryOutLater(command) : carryOut(command));
    }
    if (random(3) === 0) await new Promise((resolve) => setTimeout(resolve, random(30)));
  }
  return names;
}

/** Commands that first ask the catalogue. All others have changed the device when their dispatch returns. */
const ASK_THE_CATALOGUE = [
  'BULK_ADD_TO_LIST_SAGA',
  'BULK_ADD_TO_NEW_LIST_SAGA',
  'ADD_TO_LIST_BULK_2025_SAGA',
];

function carryOut(command: AppAction): void {
  const [start, before] = [realTime(), localState()];
  ignoringNotices(() => store.dispatch(command));
  logCommand(command, start, before, localState());
}

/** Runs a command that answers later. Syncs may change the data meanwhile, so only the last change counts as its own. */
function carryOutLater(command: AppAction): Promise<void> {
  const start = realTime();
  let after = localState();
  let before = after;
  const leave = subscribeUserData(() => ([before, after] = [after, localState()]));
  return new Promise((resolve) => {
    const callback = (answer: BulkAnswer) => {
      leave();
      if (answer === 'Success') logCommand(command, start, before, after);
      resolve();
    };
    store.dispatch({ ...command, callback });
  });
}

async function addPicture(): Promise<void> {
  const { uid } = store.getState().loginReducer;
  try {
    pictures.push(await uploadListImage(uid!, new Blob([PICTURE], { type: 'image/gif' })));
  } catch {
    // An upload may fail, since the network is unreliable on purpose.
  }
}

export const isReady = (): boolean => getSyncState().lastSyncedAt !== null;

export const sync = (): Promise<void> =>
  new Promise((resolve) => void store.dispatch(syncUserData('pull', resolve)));
