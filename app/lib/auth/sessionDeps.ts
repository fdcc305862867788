/** What the session controller and its parts need of the app. */
import type { AuthChangeEvent, Session } from '@supabase/supabase-js';
import type { UpgradeExchangeResult } from '@app/services/auth/deviceSignIn';
import type { SessionState } from '@app/services/auth/session';
import type { AccountProfile } from '@app/services/profile';
import type { PostSignInLinkOutcome } from './postSignInLink';

export type SessionListener = (event: AuthChangeEvent, session: Session | null) => void;

export interface AuthSessionDeps {
  /** Whether the app shows somebody as signed in. */
  isLoggedIn(): boolean;
  subscribe(listener: SessionListener): () => void;
  getSession(): Promise<Session | null>;
  /** The session's state as far as the device can tell, and as the backend sees it. */
  sessionState(): Promise<SessionState>;
  probeSessionState(): Promise<SessionState>;
  fetchProfile(userId: string): Promise<AccountProfile>;
  postSignInLink(): Promise<PostSignInLinkOutcome>;
  consumeInteractiveSignIn(): boolean;
  runExchange(isCurrent: () => boolean): Promise<UpgradeExchangeResult>;
  logout(): Promise<boolean>;
  clearPendingIdentity(): void;
  login(profile: AccountProfile, session: Session): void;
  markFirstListPending(userId: string): void;
  v3ProofPending(userId: string): boolean;
  recoveryClaimPending(userId: string): boolean;
  clearV3ProofPending(): void;
  /** Signs out in the app alone. */
  loggedOut(): void;
  /** Opens the sign-in screen. */
  askToSignIn(): void;
  toast(messageKey: string): void;
  emitFetchFailed(): void;
  recordError(error: unknown): void;
  currencyMark(): number;
  applyAccountCurrency(userId: string, code: string | null, mark: number): void;
  setSignInPending(isPending: boolean): void;
  slowSignInNotice(): () => void;
}
