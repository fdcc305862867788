/**
 * Links a user who has signed in to their account of the older generation, and says what that means for the session.
 */
import type { FunctionErrorCode, FunctionResult } from '@app/lib/functions';
import type { LegacyLinkAnswer, SessionTokens } from '@app/services/auth/accountFunctions';
import type { SessionState } from '@app/services/auth/session';
import type { PendingIdentity } from './pendingIdentity';

export type PostSignInLinkOutcome =
  | { kind: 'linked' | 'switched'; link: LegacyLinkAnswer }
  /** The user's data belongs to another account, whose session didn't come. */
  | { kind: 'switch_unadopted'; code: FunctionErrorCode }
  | { kind: 'retry' | 'keep_session' | 'sign_out'; code: FunctionErrorCode };

interface LinkDeps {
  linkLegacy(): Promise<FunctionResult<LegacyLinkAnswer>>;
  adoptSession(session: SessionTokens): Promise<void>;
  takePendingIdentity(): PendingIdentity | undefined;
  linkIdentity(identity: PendingIdentity): Promise<void>;
  recordError(error: unknown): void;
  sessionState(): Promise<SessionState>;
}

export async function runPostSignInLink(deps: LinkDeps): Promise<PostSignInLinkOutcome> {
  const answer = await linkWithUsableSession(deps);
  if (!answer) return { kind: 'retry', code: 'network' };
  if (!answer.ok) {
    const kind = OUTCOMES[answer.code] ?? 'retry';
    if (kind !== 'retry') deps.takePendingIdentity();
    return { kind, code: answer.code };
  }
  const link = answer.data;
  if (link.status !== 'switch') {
    deps.takePendingIdentity();
    return { kind: 'linked', link };
  }
  if (!link.session) return { kind: 'switch_unadopted', code: 'internal' };
  try {
    await deps.adoptSession(link.session);
  } catch (error) {
    deps.recordError(error);
    return { kind: 'switch_unadopted', code: 'network' };
  }
  const identity = deps.takePendingIdentity();
  if (identity) await deps.linkIdentity(identity).catch(deps.recordError);
  return { kind: 'switched', link };
}

const OUTCOMES: Partial<Record<FunctionErrorCode, 'keep_session' | 'sign_out'>> = {
  legacy_account_disabled: 'keep_session',
  invalid_token: 'sign_out',
  already_linked_elsewhere: 'sign_out',
};

/** Retries a refused token with a refreshed session. Null while nobody knows whether the session is good. */
async function linkWithUsableSession({
  linkLegacy,
  sessionState,
}: LinkDeps): Promise<FunctionResult<LegacyLinkAnswer> | null> {
  for (let tries = 1; ; tries++) {
    const answer = await linkLegacy();
    if (answer.ok || answer.code !== 'invalid_token') return answer;
    const state = await sessionState();
    if (state === 'refresh_failed') return null;
    if (state === 'none' || tries === 2) return answer;
  }
}
