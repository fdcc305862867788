// Links the caller's account of the app's older generation to the present one, if the caller can prove that it is
// theirs.
import type { BackendFunction } from './index.ts';
import { signedIn } from './refused.ts';

const linkLegacy: BackendFunction = async ({ user, sender, older, body }) => {
  const { sub: userId, session_id: sessionId } = signedIn(user).claims;
  const linked = (firebaseUid: string) => ({ status: 'linked', firebaseUid });
  const { legacyPassword, firebaseIdToken, recoveryClaim } = body;
  const { account, isLinked, isProved } = await older.ofUser(
    userId,
    recoveryClaim === true ? sessionId : null,
  );
  if (isLinked) return linked(account?.uid ?? '');
  const session = isProved && account && (await older.signInToOwner(userId, account));
  if (session) return { status: 'switch', session };

  // An older account that is linked to somebody else is ignored, so that it doesn't keep the caller from linking
  // another one.
  const isFree = account !== undefined && !account.is_linked;
  let proved = isProved && isFree ? account : undefined;
  if (typeof firebaseIdToken === 'string') proved = await older.byToken(firebaseIdToken);
  else if (typeof legacyPassword === 'string')
    proved = await older.byPassword(account?.email ?? '', legacyPassword, sender);
  if (proved) {
    await older.link(userId, proved);
    return linked(proved.uid);
  }
  await older.noteChecked(userId);
  return { status: 'no_legacy_account', canLinkWithFirebaseSession: isFree, canLinkWithPassword: isFree };
};

export default linkLegacy;
