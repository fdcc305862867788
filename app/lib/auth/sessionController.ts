/**
 * Turns the session that the device holds into the app's signed-in user: loads the account, looks for what the user had
 * in the app's older generation, tries again after failures, and signs out where a session has proved dead.
 *
 * Against races, each load and each sign-out begins a new generation, and results of an older one are dropped.
 */
import type { AuthChangeEvent, Session } from '@supabase/supabase-js';
import { errorMessageKey } from '@app/lib/functions';
import { isNetworkFailure } from '@app/lib/supabase';
import { ProfileGoneError, profileToLoginPayload, type AccountProfile } from '@app/services/profile';
import { LinkAttempts } from './linkAttempts';
import { linkMode, mayStillBringLists, mightStillBeSwitched } from './linkMode';
import { LoadRetries } from './loadRetries';
import { UpgradeExchange, SESSION_EXPIRED } from './upgradeExchange';
import type { AuthSessionDeps, SessionListener } from './sessionDeps';

/** After so many failed links the user is let in all the same. */
const SWITCH_WAIT_MAX_LINK_ATTEMPTS = 3;

/**
 * What to log the user in with after a link attempt; the profile may still be the one from before
 * the link.
 */
interface LinkedProfile {
  profile: AccountProfile;
  /** The profile couldn't be read again after the link had changed it. */
  refetchFailed: boolean;
}

export type AuthSessionController = Pick<
  Controller,
  'start' | 'onForeground' | 'onRetryRequested' | 'onSessionEnded' | 'dispose'
>;

export const createAuthSessionController = (deps: AuthSessionDeps): AuthSessionController =>
  new Controller(deps);

/**
 * An event passes through #receive, #handle and #load to #loadSession, which fetches the profile,
 * links before or after the login as linkMode says, and logs in. A method that waits has to take
 * the generation beforehand and compare it afterwards, before it acts on the result.
 */
class Controller {
  readonly #deps: AuthSessionDeps;
  readonly #links: LinkAttempts;
  readonly #retries: LoadRetries;
  readonly #exchange: UpgradeExchange;
  #unsubscribe: (() => void) | undefined;
  #disposed = false;
  /**
   * Until the initial session has been handled, a SIGNED_IN is ignored, so that the start doesn't
   * load the account twice.
   */
  #initialSessionSeen = false;
  #generation = 0;
  /** The generation of the load that is under way. */
  #activeLoad: number | undefined;
  /** Sign-ins and retries that have been announced and not yet dealt with. */
  #pendingEvents = 0;
  /**
   * The user was let in although a link failed or is still owed; the return to the foreground
   * tries it again.
   */
  #linkRetryOwed = false;
  /**
   * Keeps later loads for the same user from applying the account's currency again; a sign-out
   * resets it.
   */
  #currencyAppliedFor: string | undefined;

  constructor(deps: AuthSessionDeps) {
    this.#deps = deps;
    this.#links = new LinkAttempts(deps.postSignInLink, deps.recordError);
    // The timer's reload isn't interactive in itself; #links.interactiveUserId still remembers a
    // sign-in whose link is unfinished.
    this.#retries = new LoadRetries(deps, () => this.#run(this.#reloadCurrent(false)));
    this.#exchange = new UpgradeExchange(deps);
  }

  start(): void {
    // Repeated calls subscribe only once, and a disposed controller can't be started again.
    if (!this.#disposed) this.#unsubscribe ??= this.#deps.subscribe(this.#receive);
  }

  /**
   * Does at most one thing. The link retry precedes the plain one because it loads the account as
   * well; it must count as interactive, since linkMode otherwise answers "none" for an account
   * already checked, unless a link is owed.
   */
  onForeground(): void {
    if (this.#disposed) return;
    if (this.#exchange.isOwed) this.#run(this.#tryExchange());
    else if (this.#linkRetryOwed) this.#run(this.#reloadCurrent(true));
    else if (this.#retries.isWanted) this.#run(this.#reloadCurrent(false));
  }

  onRetryRequested(): void {
    if (this.#disposed) return;
    const generation = this.#generation;
    this.#markSignInPending();
    this.#later(async () => {
      try {
        // If another load or a sign-out came between the request and this step, it has made the
        // retry pointless.
        if (this.#isStale(generation)) return;
        this.#retries.stop();
        await this.#reloadCurrent(false);
      } finally {
        // While this retry was counted, the end of its own #load couldn't release the buttons. So
        // the count goes down first, and then they are settled once more.
        this.#pendingEvents--;
        this.#settleSignIn();
      }
    });
  }

  onSessionEnded(): void {
    if (this.#disposed || !this.#deps.isLoggedIn()) return;
    // The user is asked to sign in only after the logout has finished; if it fails, the error is
    // recorded and the question is left out.
    this.#run(this.#sessionEnded().then(() => this.#deps.askToSignIn()));
  }

  dispose(): void {
    // Releases the buttons directly, because #settleSignIn does nothing once the controller is
    // disposed.
    if (!this.#disposed) this.#deps.setSignInPending(false);
    this.#disposed = true;
    this.#retries.stop();
    this.#unsubscribe?.();
  }

  readonly #receive: SessionListener = (event, session) => {
    if (this.#disposed) return;
    const isSignIn = event === 'SIGNED_IN' && session !== null && this.#initialSessionSeen;
    if (isSignIn) this.#markSignInPending();
    // Deferred, since the backend's client must not be called from within its own event.
    this.#later(async () => {
      // The count may go down before the load begins: #handle gets to #load without waiting, and
      // #load sets #activeLoad at once, so the buttons aren't released in between.
      if (isSignIn) this.#pendingEvents--;
      if (!this.#disposed) await this.#handle(event, session);
    });
  };

  async #handle(event: AuthChangeEvent, session: Session | null): Promise<void> {
    if (event === 'INITIAL_SESSION') {
      this.#initialSessionSeen = true;
      await this.#onInitialSession(session);
    } else if (event === 'SIGNED_OUT') {
      this.#onSignedOut();
    } else if (event === 'SIGNED_IN' && session && this.#initialSessionSeen) {
      this.#exchange.isOwed = false;
      await this.#load(session, this.#deps.consumeInteractiveSignIn());
    } else if (event === 'TOKEN_REFRESHED' && session && this.#retries.isWanted) {
      // Refreshed tokens come routinely; only after a failed load are they an occasion to fetch
      // the account.
      await this.#load(session, false);
    }
  }

  #onSignedOut(): void {
    this.#generation++;
    // The load that was overtaken won't clear this itself in time, and the buttons would stay busy
    // until its request had ended.
    this.#activeLoad = undefined;
    this.#retries.reset();
    this.#linkRetryOwed = false;
    this.#exchange.isOwed = false;
    this.#links.forget();
    this.#currencyAppliedFor = undefined;
    this.#deps.clearPendingIdentity();
    // After a sign-out by the user, the app shows nobody as signed in any more.
    if (this.#deps.isLoggedIn()) {
      this.#deps.toast(SESSION_EXPIRED);
      this.#deps.loggedOut();
    }
    this.#settleSignIn();
  }

  /**
   * No session needn't mean signed out. If it has become usable meanwhile, it is loaded; if there
   * is none, the upgrade exchange gets its turn; if only the refresh failed, the load is tried
   * again later.
   */
  async #onInitialSession(session: Session | null): Promise<void> {
    if (session) return this.#load(session, false);
    const generation = this.#generation;
    const state = await this.#deps.sessionState();
    if (this.#isStale(generation)) return;
    if (state === 'usable') await this.#reloadCurrent(false);
    else if (state === 'none') await this.#tryExchange();
    else this.#retries.schedule(true);
  }

  async #load(session: Session, interactive: boolean): Promise<void> {
    const generation = ++this.#generation;
    this.#activeLoad = generation;
    try {
      await this.#loadSession(generation, session, interactive);
    } finally {
      // Only the latest load may release the buttons. If load 1 ends after load 2 has begun,
      // #activeLoad is 2 and stays so.
      if (this.#activeLoad === generation) {
        this.#activeLoad = undefined;
        this.#settleSignIn();
      }
    }
  }

  async #loadSession(generation: number, session: Session, interactive: boolean): Promise<void> {
    const userId = session.user.id;
    // Taken before the first wait, so that the mark describes the moment before the account was
    // fetched.
    const currencyMark = this.#deps.currencyMark();
    this.#retries.stop();
    // Remembered beyond this load: a retry comes with interactive false, but has to be treated
    // like the sign-in it continues.
    if (interactive) this.#links.interactiveUserId = userId;

    const profile = await this.#fetchProfile(generation, userId);
    if (!profile) return;
    const isInteractive = this.#links.interactiveUserId === userId;
    const mode = linkMode(session, profile, { interactive: isInteractive, owed: this.#isLinkOwed(userId) });
    const apply = (account: AccountProfile) => {
      if (this.#currencyAppliedFor !== userId) {
        this.#currencyAppliedFor = userId;
        this.#deps.applyAccountCurrency(userId, account.currency, currencyMark);
      }
      this.#deps.login(account, session);
      this.#retries.reset();
    };

    if (mode === 'blocking') {
      const linked = await this.#linkBeforeLogin(generation, session, profile, isInteractive);
      if (!linked) return;
      apply(linked.profile);
      // Has to follow apply, whose reset has just cleared it. With it set, the next foreground or
      // refreshed token reads the profile again.
      this.#retries.isWanted = linked.refetchFailed;
      return;
    }
    // Nothing is to be linked, so the sign-in is finished, and the identity kept for a possible
    // switch has no further use.
    if (mode === 'none' && isInteractive) {
      this.#links.interactiveUserId = undefined;
      this.#linkRetryOwed = false;
      this.#deps.clearPendingIdentity();
    }
    apply(profile);
    // The app may have been closed before it had created the account's first list.
    if (mode === 'none' && !mayStillBringLists(profile)) this.#deps.markFirstListPending(userId);
    // Not awaited: the load ends and the buttons are released while the link goes on. It keeps
    // this load's generation, so a later load or sign-out still overrides it.
    if (mode === 'background') this.#run(this.#linkAfterLogin(generation, session, profile));
  }

  /** Undefined when the account can't be loaded now; the failure has then been handled. */
  async #fetchProfile(generation: number, userId: string): Promise<AccountProfile | undefined> {
    try {
      const profile = await this.#deps.fetchProfile(userId);
      return this.#isStale(generation) ? undefined : profile;
    } catch (error) {
      if (this.#isStale(generation)) return;
      // A missing account may mean a dead session, so the backend is asked before anybody is
      // signed out.
      if (error instanceof ProfileGoneError) {
        await this.#probeSession(generation, error);
        return;
      }
      const isNetwork = isNetworkFailure(error);
      if (!isNetwork) this.#deps.recordError(error);
      this.#retries.schedule(isNetwork);
    }
  }

  /** Finds out whether the session is over when it no longer opens its account. */
  async #probeSession(generation: number, error: Error): Promise<void> {
    const state = await this.#deps.probeSessionState();
    if (this.#isStale(generation)) return;
    if (state === 'none') return this.#sessionEnded();
    if (state === 'usable') this.#deps.recordError(error);
    // With "refresh_failed" this counts as a network problem, which a signed-in user isn't told
    // of. With "usable" the session is good and the account still missing, so even they get the
    // message.
    this.#retries.schedule(state === 'refresh_failed');
  }

  async #linkBeforeLogin(
    generation: number,
    session: Session,
    profile: AccountProfile,
    isInteractive: boolean,
  ) {
    // The notice is for somebody who waits at the sign-in; whoever is already in the app notices
    // nothing of the link.
    const isWaiting = isInteractive && !this.#deps.isLoggedIn();
    const stopNotice = isWaiting ? this.#deps.slowSignInNotice() : undefined;
    try {
      return await this.#runLink(generation, session, profile);
    } finally {
      stopNotice?.();
    }
  }

  async #linkAfterLogin(generation: number, session: Session, profile: AccountProfile): Promise<void> {
    const linked = await this.#runLink(generation, session, profile);
    if (!linked || this.#isStale(generation)) return;
    const known = profileToLoginPayload(profile, null);
    const now = profileToLoginPayload(linked.profile, null);
    const fields = Object.keys(now) as (keyof typeof now)[];
    // The user is already logged in with the older profile, so the login is repeated only if a
    // field of the payload has changed.
    if (fields.some((field) => now[field] !== known[field])) this.#deps.login(linked.profile, session);
    if (linked.refetchFailed) this.#retries.isWanted = true;
  }

  /** Undefined when the user must not be signed in for now. */
  async #runLink(
    generation: number,
    session: Session,
    profile: AccountProfile,
  ): Promise<LinkedProfile | undefined> {
    const userId = session.user.id;
    const outcome = await this.#links.once(userId);
    if (this.#isStale(generation)) return;
    switch (outcome.kind) {
      case 'switched':
        // The other account's session is on its way as a sign-in of its own.
        return;
      case 'sign_out':
        this.#deps.toast(
          outcome.code === 'already_linked_elsewhere'
            ? 'toasts:authErrors.alreadyLinkedElsewhereSignIn'
            : messageKeyOf(outcome.code),
        );
        await this.#deps.logout();
        return;
      case 'switch_unadopted':
        await this.#probeSession(generation, new Error(`link-legacy switch not adopted (${outcome.code})`));
        return;
      case 'retry':
        // Holds the user back while another account may turn out to be theirs: failures 1 and 2
        // schedule a retry, the third goes on below and lets them in.
        if (
          mightStillBeSwitched(session, profile) &&
          this.#links.failuresOf(userId) < SWITCH_WAIT_MAX_LINK_ATTEMPTS
        ) {
          this.#retries.schedule(outcome.code === 'network', messageKeyOf(outcome.code));
          return;
        }
    }
    // Markers are read again after the attempt, so a link that succeeded but left one standing is
    // retried too. A "keep_session" outcome also gets here and lets the user in unlinked.
    this.#linkRetryOwed = outcome.kind === 'retry' || this.#isLinkOwed(userId);
    if (outcome.kind !== 'linked') return { profile, refetchFailed: false };
    if (outcome.link.status === 'linked') return this.#refetch(generation, profile, outcome.link.firebaseUid);
    // While a proof is pending, the older account may still open and bring its lists, so no first
    // list is marked.
    if (!this.#deps.v3ProofPending(userId)) this.#deps.markFirstListPending(userId);
    return { profile, refetchFailed: false };
  }

  async #refetch(
    generation: number,
    profile: AccountProfile,
    firebaseUid = profile.firebase_uid,
  ): Promise<LinkedProfile | undefined> {
    const result = await this.#deps.fetchProfile(profile.id).then(
      (profile) => ({ profile, refetchFailed: false }),
      (error) => {
        if (!isNetworkFailure(error)) this.#deps.recordError(error);
        // The link itself succeeded, so the old profile is used with the new firebase_uid rather
        // than holding the user back.
        return { profile: { ...profile, firebase_uid: firebaseUid }, refetchFailed: true };
      },
    );
    return this.#isStale(generation) ? undefined : result;
  }

  /**
   * Either marker makes linkMode answer "blocking", even for an account already checked and
   * without a fresh sign-in.
   */
  #isLinkOwed(userId: string): boolean {
    return this.#deps.v3ProofPending(userId) || this.#deps.recoveryClaimPending(userId);
  }

  async #reloadCurrent(interactive: boolean): Promise<void> {
    const generation = this.#generation;
    const session = await this.#deps.getSession();
    if (this.#isStale(generation)) return;
    if (session) return this.#load(session, interactive);
    const state = await this.#deps.sessionState();
    // Only a failed refresh is worth another try; in the other states this reload ends without
    // signing anybody out.
    if (!this.#isStale(generation) && state === 'refresh_failed') this.#retries.schedule(true);
  }

  async #sessionEnded(): Promise<void> {
    this.#deps.toast(SESSION_EXPIRED);
    this.#deps.clearV3ProofPending();
    await this.#deps.logout();
  }

  #tryExchange(): Promise<void> {
    const generation = this.#generation;
    // Passes a check instead of a number, so that the exchange can ask at any time whether it has
    // been overtaken.
    return this.#exchange.run(() => !this.#isStale(generation));
  }

  #isStale(generation: number): boolean {
    return this.#disposed || generation !== this.#generation;
  }

  /** Counts a sign-in or retry as pending, which keeps the sign-in buttons busy until it has been handled. */
  #markSignInPending(): void {
    this.#pendingEvents++;
    this.#deps.setSignInPending(true);
  }

  #settleSignIn(): void {
    if (!this.#disposed && this.#pendingEvents === 0 && this.#activeLoad === undefined)
      this.#deps.setSignInPending(false);
  }

  /**
   * Steps start in the order they were announced, but a step doesn't wait for the one before it to
   * finish; the generation sorts out the overlap.
   */
  #later(step: () => Promise<void>): void {
    setTimeout(() => this.#run(step()));
  }

  /**
   * For steps nobody awaits: a rejection is recorded here instead of going unhandled.
   */
  #run(step: Promise<void>): void {
    step.catch(this.#deps.recordError);
  }
}

/**
 * A code without a message of its own gets the one for "internal", which therefore has to exist.
 */
const messageKeyOf = (code: string): string => errorMessageKey(code) ?? errorMessageKey('internal')!;
