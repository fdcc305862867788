/**
 * Hands out links to profiles, lists and watchlists. What goes wrong is told as a notice, so nobody has to wait for
 * these functions. Whatever is private becomes visible only when its link really leaves.
 */
import { writeToClipboard } from '@platform/clipboard';
import { share } from '@app/lib/sharing/share';
import { editList, setWatchlistPrivate } from '@app/actions/collectionActions';
import { i18n } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { notify } from '@app/lib/notices';
import { getOwnSocial, loadOwnSocial, ownSocialUid } from '@app/lib/social/ownSocial';
import { getList, getWatchlist, type WatchlistRecord } from '@app/lib/userData/reads';
import { fetchWatchlistRow } from '@app/services/userData';
import { store } from '@app/store/handle';
import { containerKey } from '@app/store/sync/keys';
import { aliasOf, isPending, isTempId } from '@app/store/sync/pending';
import { logShare } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { listUrl, profileUrl, watchlistUrl } from './shareUrls';

/** Only the address to the clipboard, or a message with it to another app. */
export type ShareMode = 'copy' | 'sheet';

/** Asks the user; false ends the sharing with nothing changed. */
type Ask = () => Promise<boolean>;

export interface ShareAsks {
  askMakePublic: Ask;
  /** The link opens a private profile. */
  confirmKeyed: Ask;
  askMakeWatchlistVisible: Ask;
}

/**
 * What deliver needs for one sharing. Copy mode uses only the url, and the sheet gets both url and
 * message. makeVisible is left out where nothing has to be made public.
 */
interface Delivery {
  mode: ShareMode;
  url: string;
  message: string;
  contentType: 'profile' | 'list' | 'watchlist';
  makeVisible?: () => void;
}

/**
 * Shared by all the functions here, so that one delivery runs at a time. It is set only within
 * deliver, not while the user is still being asked something, which is why deliver checks it again
 * itself.
 */
let isDelivering = false;

/**
 * The last step of every sharing. A call during another delivery ends without a notice. Errors are
 * recorded here and not passed on, so callers need no catch of their own.
 */
async function deliver({ mode, url, message, contentType, makeVisible }: Delivery): Promise<void> {
  if (isDelivering) return;
  isDelivering = true;
  try {
    if (mode === 'copy') {
      await writeToClipboard(url);
      // Comes after the clipboard has taken the link: if that write fails, the catch below is
      // reached and the item stays private.
      makeVisible?.();
      notify({ messageKey: 'toasts:social.linkCopied' }, 'success');
      logShare(contentType, 'copy_link');
    } else {
      // The recipient may open the link before the sheet has closed.
      makeVisible?.();
      const answer = await share({ text: message, address: url, subject: message });
      // The third argument is true when the user closed the sheet without doing anything, so
      // dismissed sheets are logged too.
      logShare(contentType, 'share_sheet', answer === 'dismissed');
    }
  } catch (error) {
    recordErrorOnce(error);
    // Only copying needs a notice from here, since share gives the sheet its own text for a
    // failure.
    if (mode === 'copy') notify({ messageKey: 'toasts:social.copyLinkFailed' }, 'error');
  } finally {
    // Also runs after an error. Otherwise each later sharing would end silently at the first
    // check.
    isDelivering = false;
  }
}

/**
 * Returns undefined, so a caller can show the notice and give its own "no result" in one return
 * statement.
 */
const refuse = (reason: 'shareNeedsUsername' | 'shareLinkFailed') =>
  void notify({ messageKey: `toasts:social.${reason}` }, 'error');

const stillSaving = () => void notify({ messageKey: 'toasts:social.listStillSaving' });

/**
 * An empty username becomes null as well, so callers have one case to test.
 */
const ownUsername = (): string | null => store.getState().loginReducer.username || null;

/** The key that opens the own profile: null for a public one, undefined where it can't be had. */
async function ownLinkKey(): Promise<string | null | undefined> {
  const { uid } = store.getState().loginReducer;
  // True for the signed-in user's own loaded profile if it is public, or private with its key. It
  // is a function because it is asked again after loading: a private profile that still has no key
  // then gives undefined, and the user sees shareLinkFailed.
  const isKnown = () => {
    const own = getOwnSocial();
    return ownSocialUid() === uid && own && (!own.isPrivate || own.privateLinkKey);
  };
  if (uid && !isKnown()) await loadOwnSocial(uid);
  // Somebody else may have signed in meanwhile.
  if (!uid || uid !== store.getState().loginReducer.uid || !isKnown()) return undefined;
  // Can't be null here, since isKnown has just seen it and nothing is awaited in between.
  const { isPrivate, privateLinkKey } = getOwnSocial()!;
  return isPrivate ? privateLinkKey : null;
}

/**
 * Undefined means stop, either after a notice or, silently, because the user said no. A public
 * profile has the key null and goes through without a question; a private one needs confirmKeyed
 * first.
 */
async function ownLinkParts(
  confirmKeyed: Ask,
): Promise<{ username: string; key: string | null } | undefined> {
  const username = ownUsername();
  if (!username) return refuse('shareNeedsUsername');
  const key = await ownLinkKey();
  if (key === undefined) return refuse('shareLinkFailed');
  return key === null || (await confirmKeyed()) ? { username, key } : undefined;
}

/** Null without a username. */
export function ownProfileUrl(key?: string | null): string | null {
  const username = ownUsername();
  return username && profileUrl(username, key);
}

/**
 * Checks for a running delivery before anything else, so that the user isn't asked about a link
 * that deliver would then drop.
 */
export async function shareOwnProfile(confirmKeyed: Ask, mode: ShareMode = 'sheet'): Promise<void> {
  if (isDelivering) return;
  const own = await ownLinkParts(confirmKeyed);
  if (!own) return;
  const url = profileUrl(own.username, own.key);
  const message = i18n.t('screens:user.shareMyCollection', { url });
  await deliver({ mode, url, message, contentType: 'profile' });
}

/**
 * Has no key to add, so a private profile ends here without a notice.
 */
export async function shareProfile(
  { username, isPrivate }: { username: string; isPrivate: boolean },
  mode: ShareMode = 'sheet',
): Promise<void> {
  if (!username || isPrivate) return;
  const url = profileUrl(username);
  const message = i18n.t('screens:user.shareUserCollection', { username, url });
  await deliver({ mode, url, message, contentType: 'profile' });
}

/**
 * Up to two questions come first: one for a private list, then one for a private profile. The list
 * itself changes only in makeVisible, so a no to either leaves it private.
 */
export async function shareOwnList(
  listId: string,
  { askMakePublic, confirmKeyed }: Pick<ShareAsks, 'askMakePublic' | 'confirmKeyed'>,
  mode: ShareMode = 'sheet',
): Promise<void> {
  const id = aliasOf(listId);
  // A temporary id can't go into a link that others open, so the user is told to wait.
  if (isTempId(id)) return stillSaving();
  const list = getList(id);
  if (!list || isDelivering) return;
  // The network is checked before the question, so nobody agrees to a change that can't be made
  // offline. A public list skips both.
  if (list.isPrivate && !(onlineOrRefuse() && (await askMakePublic()))) return;
  const own = await ownLinkParts(confirmKeyed);
  if (!own) return;
  const url = listUrl(own.username, id, own.key);
  const makeVisible = () => {
    // Read again, since the user may have taken long to answer.
    const current = getList(id);
    // Does nothing if the list was deleted or made public in the meantime.
    if (!current?.isPrivate) return;
    const { name, description, image } = current;
    // The current name, description and image go along unchanged; only isPrivate differs.
    store.dispatch(editList({ listId: id, name, description, image, isPrivate: false, silent: true }));
  };
  const message = i18n.t('social.share.ownList', { url });
  await deliver({ mode, url, message, contentType: 'list', makeVisible });
}

export async function sharePublicList(
  { username }: { username: string },
  listId: string | number,
  mode: ShareMode = 'sheet',
): Promise<void> {
  if (!username) return;
  const url = listUrl(username, listId);
  const message = i18n.t('social.share.list', { username, url });
  await deliver({ mode, url, message, contentType: 'list' });
}

/** The link as the backend knows it, or without a network as the device does. */
async function ownWatchlistLink(watchlist: WatchlistRecord) {
  // Starts with the device's values, which stay if the fetch throws.
  let { isPrivate, linkKey } = watchlist;
  try {
    const row = await fetchWatchlistRow(watchlist.id);
    // A missing row, or one without a boolean here, gives null, and the function then returns
    // undefined even if the device has a key. With is_public false, isPrivate becomes true.
    isPrivate = typeof row?.is_public === 'boolean' ? !row.is_public : null;
    linkKey = row?.link_key ?? null;
  } catch {
    // The user is told only when the device doesn't have the key either.
  }
  return linkKey && isPrivate !== null ? { isPrivate, key: linkKey } : undefined;
}

export async function shareOwnWatchlist(
  watchlistId: string,
  { askMakeWatchlistVisible }: Pick<ShareAsks, 'askMakeWatchlistVisible'>,
  mode: ShareMode = 'sheet',
): Promise<void> {
  const id = aliasOf(watchlistId);
  // A function, because the state can change during the waits below; it is asked again just before
  // the link is built.
  const isUnsaved = () => isTempId(id) || isPending(containerKey('w', id));
  if (isUnsaved()) return stillSaving();
  const watchlist = getWatchlist(id);
  if (!watchlist || isDelivering) return;
  const username = ownUsername();
  if (!username) return refuse('shareNeedsUsername');
  const link = await ownWatchlistLink(watchlist);
  if (!link) return refuse('shareLinkFailed');
  // Judged by the fetched state where there is one, not by the device's record.
  if (link.isPrivate && !(onlineOrRefuse() && (await askMakeWatchlistVisible()))) return;
  if (isUnsaved()) return stillSaving();
  const url = watchlistUrl(username, id, link.key);
  await deliver({
    mode,
    url,
    message: i18n.t('social.share.ownWatchlist', { url }),
    contentType: 'watchlist',
    makeVisible: () => {
      if (link.isPrivate) store.dispatch(setWatchlistPrivate(id, false, { force: true }));
    },
  });
}

export async function shareKeyedWatchlist(
  { username }: { username: string },
  watchlistId: string | number,
  key: string | null | undefined,
  mode: ShareMode = 'sheet',
): Promise<void> {
  // Without a key there is no link to give, so this ends silently.
  if (!username || !key) return;
  const url = watchlistUrl(username, watchlistId, key);
  const message = i18n.t('social.share.watchlist', { username, url });
  await deliver({ mode, url, message, contentType: 'watchlist' });
}
