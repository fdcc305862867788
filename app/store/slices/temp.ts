import type { replaceListId } from '@app/actions/collectionActions';
import { LOG_OUT } from '@app/actions/loginActions';
import type {
  requestReviewPromptCheck,
  setAnnouncementVisible,
  setFirstListPending,
  setGlobalDialog,
  setOffline,
  setPausedScanner,
  setReviewPromptVisible,
  setSyncing,
  setV3Import,
  showWatchlistPicker,
  toggleExportModalVisible,
} from '@app/actions/tempActions';
import { createReducer } from '../createReducer';

export interface GlobalDialogRequest {
  readonly titleText?: string;
  readonly bodyText?: string;
  readonly cancelText?: string;
  readonly confirmText?: string;
}

export type ReviewTrigger =
  | 'scan_added'
  | 'share'
  | 'export'
  | 'owned_milestone'
  | 'watched_milestone'
  | 'lists_milestone'
  | 'scan_milestone';

/** Counts of what was brought over from a collection of the app's older generation, and of what was left out. */
export interface V3MigrationSummary {
  readonly lists: number;
  readonly listsSkippedEmpty: number;
  readonly copies: number;
  readonly wishlistEntries: number;
  readonly parked: number;
  readonly parkedExcluded: number;
  readonly imagesSkipped: number;
}

export interface V3ImportState {
  readonly phase: 'idle' | 'running' | 'offline' | 'failed' | 'deferred';
  readonly failures: number;
  readonly migrated: boolean;
  readonly pendingSummary: V3MigrationSummary | null;
  /** Counted in lists. */
  readonly progress: Readonly<{ done: number; total: number }> | null;
  readonly summaryOpen: boolean;
}

/** State that isn't stored and holds only until the app is closed. */
interface TempState {
  readonly exportModalVisible: boolean;
  readonly globalDialog: GlobalDialogRequest | null;
  /** The scanner pauses while something covers the camera. */
  readonly pausedScanner: boolean;
  readonly reviewPromptVisible: boolean;
  /** Milliseconds since 1970. */
  readonly reviewPromptRequestedAt: number | null;
  readonly reviewPromptTrigger: ReviewTrigger | null;
  readonly announcementVisible: boolean;
  readonly offline: boolean;
  readonly syncing: boolean;
  /** The account has no lists and is to get its first one once its data is here. */
  readonly firstListPending: boolean;
  readonly firstListPendingFor: string | null;
  readonly watchlistPicker: Readonly<{ itemId: string }> | null;
  /**
   * Aliases from the temporary ids of lists and watchlists to the server's, for screens that were opened with a
   * temporary one.
   */
  readonly idAliases: Readonly<Record<string, string>>;
  readonly v3Import: V3ImportState;
}

export const initialState: TempState = {
  exportModalVisible: false,
  globalDialog: null,
  pausedScanner: false,
  reviewPromptVisible: false,
  reviewPromptRequestedAt: null,
  reviewPromptTrigger: null,
  announcementVisible: false,
  offline: false,
  syncing: false,
  firstListPending: false,
  firstListPendingFor: null,
  watchlistPicker: null,
  idAliases: {},
  v3Import: {
    phase: 'idle',
    failures: 0,
    migrated: false,
    pendingSummary: null,
    progress: null,
    summaryOpen: false,
  },
};

/** The state with the changes, or the very same when there are none. */
function patched<State extends object>(state: State, patch: Partial<State>): State {
  const fields = Object.keys(patch) as (keyof State)[];
  return fields.every((field) => Object.is(patch[field], state[field])) ? state : { ...state, ...patch };
}

const withAlias = (state: TempState, { tempId, realId }: ReturnType<typeof replaceListId>): TempState => ({
  ...state,
  idAliases: { ...state.idAliases, [tempId]: realId },
});

export const tempReducer = createReducer(initialState, {
  SET_GLOBAL_DIALOG: (state, { data }: ReturnType<typeof setGlobalDialog>) =>
    patched(state, { globalDialog: data }),
  SET_PAUSED_SCANNER: (state, { paused = false }: ReturnType<typeof setPausedScanner>) =>
    patched(state, { pausedScanner: paused }),
  TOGGLE_EXPORT_MODAL_VISIBLE: (state, { value }: ReturnType<typeof toggleExportModalVisible>) =>
    patched(state, { exportModalVisible: typeof value === 'boolean' ? value : !state.exportModalVisible }),
  REQUEST_REVIEW_PROMPT_CHECK: (
    state,
    {
      payload,
      trigger = null,
    }: Omit<ReturnType<typeof requestReviewPromptCheck>, 'trigger'> & {
      trigger?: ReviewTrigger | null;
    },
  ) => ({ ...state, reviewPromptRequestedAt: payload, reviewPromptTrigger: trigger }),
  CLEAR_REVIEW_PROMPT_REQUESTED_AT: (state) =>
    patched(state, { reviewPromptRequestedAt: null, reviewPromptTrigger: null }),
  SET_REVIEW_PROMPT_VISIBLE: (state, { payload }: ReturnType<typeof setReviewPromptVisible>) =>
    patched(state, { reviewPromptVisible: payload }),
  SET_ANNOUNCEMENT_VISIBLE: (state, { payload }: ReturnType<typeof setAnnouncementVisible>) =>
    patched(state, { announcementVisible: payload }),
  SET_OFFLINE: (state, { offline }: ReturnType<typeof setOffline>) => patched(state, { offline }),
  SET_SYNCING: (state, { syncing }: ReturnType<typeof setSyncing>) => patched(state, { syncing }),
  SET_FIRST_LIST_PENDING: (state, { pending, uid }: ReturnType<typeof setFirstListPending>) =>
    patched(state, { firstListPending: pending, firstListPendingFor: pending ? (uid ?? null) : null }),
  SHOW_WATCHLIST_PICKER: (state, { itemId }: ReturnType<typeof showWatchlistPicker>) => ({
    ...state,
    watchlistPicker: { itemId },
  }),
  HIDE_WATCHLIST_PICKER: (state) => patched(state, { watchlistPicker: null }),
  REPLACE_LIST_ID: withAlias,
  REPLACE_WATCHLIST_ID: withAlias,
  SET_V3_IMPORT: (state, { patch }: ReturnType<typeof setV3Import>) =>
    patched(state, { v3Import: patched(state.v3Import, patch) }),
  // Being offline doesn't depend on who is signed in.
  [LOG_OUT]: (state) => ({ ...initialState, offline: state.offline }),
});
