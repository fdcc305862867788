/** The usage statistics: every event and its values are named here and nowhere else. */
import { reports } from '@platform/reports';
import type { LoginMethod } from '@app/actions/loginActions';
import { requestReviewPromptCheck } from '@app/actions/tempActions';
import type { BootstrapTiming } from '@app/lib/catalog/bootstrap/timing';
import { store } from '@app/store/handle';
import type { ReviewTrigger, V3MigrationSummary } from '@app/store/slices/temp';

/** `firebaseUid`: the user's account in the app's older generation. */
export function setAnalyticsUserId(userId: string, firebaseUid: string | null = null): void {
  // The id is passed on unchanged, while the older account goes along as a user property, because
  // a report has only one user id.
  reports.setUserId(userId);
  // Written even when no older account is given, so a call for a second user replaces the value
  // that was passed for the first.
  reports.setUserProperty('firebase_uid', firebaseUid);
}

/**
 * Passes null for both values that `setAnalyticsUserId` sets. Whatever is added there has to be
 * reset here too, or it would outlast the user. Language, theme and currency are left alone.
 */
export function clearAnalyticsUserId(): void {
  reports.setUserId(null);
  reports.setUserProperty('firebase_uid', null);
}

export const setLanguageProperty = (language: string) => reports.setUserProperty('language', language);
export const setLoginMethodProperty = (method: LoginMethod) =>
  reports.setUserProperty('login_method', method);
/**
 * There is no third value: a mode that follows the device has to be resolved to one of these two
 * by the caller.
 */
export const setThemeModeProperty = (mode: 'dark' | 'light') => reports.setUserProperty('theme_mode', mode);
export const setDisplayCurrencyProperty = (code: string) => reports.setUserProperty('display_currency', code);

/** The longest value that reports take, in 16-bit units. */
const MAX_USER_PROPERTY_VALUE = 36;

/**
 * Only the campaign is cut to the limit; the source goes out as it comes, so callers keep it
 * short.
 */
export function setInstallSourceProperties(source: string, campaign?: string | null): void {
  reports.setUserProperty('install_source', source);
  // A missing, null or empty campaign is written as null rather than skipped, which replaces a
  // campaign set earlier.
  reports.setUserProperty('install_campaign', campaign ? fitted(campaign) : null);
}

/** The start of the text, without half a character at its end. */
function fitted(text: string): string {
  let start = '';
  // Iterating a string yields whole code points, so an emoji made of two 16-bit units arrives as
  // one piece of length 2.
  for (const character of text) {
    // Stops at the first character that doesn't fit, so the result is always a prefix. After 35
    // letters an emoji would make 37 units, more than 36, and the text ends at 35.
    if (start.length + character.length > MAX_USER_PROPERTY_VALUE) break;
    start += character;
  }
  return start;
}

/** Always null: reports carry no id of the installation. */
export const getAnalyticsInstanceId = async (): Promise<string | null> => null;

export const logLogin = (method: LoginMethod) => reports.event('login', { method });
export const logSignUp = (method: LoginMethod) => reports.event('sign_up', { method });

export const logScanCardDetected = (cardCount: number, scanMode: 'auto' | 'tap' | 'binder' | 'other') =>
  reports.event('scan_card_detected', { card_count: cardCount, scan_mode: scanMode });
export const logScanListConfirmed = (cardCount: number, listId: string) =>
  reports.event('scan_list_confirmed', { card_count: cardCount, list_id: listId });
export const logScanManualAdd = () => reports.event('scan_manual_add');

/**
 * The term is sent as typed by the caller, without trimming or lower-casing: "Dragon" and "dragon"
 * are two different values.
 */
export const logSearch = (searchTerm: string) => reports.event('search', { search_term: searchTerm });
export const logCardViewed = (cardId: string) => reports.event('card_viewed', { card_id: cardId });
export const logSetViewed = (setId: string) => reports.event('set_viewed', { set_id: setId });

export const logFollowUser = () => reports.event('follow_user');
export const logUnfollowUser = () => reports.event('unfollow_user');

/** Something shared is a good moment to ask for a review, unless the user thought better of it. */
export function logShare(
  contentType: 'list' | 'watchlist' | 'profile' | 'card' | 'set',
  method?: 'share_sheet' | 'copy_link',
  skipReviewPrompt = false,
): void {
  // `method` is undefined when the caller doesn't know how it was shared.
  reports.event('share', { content_type: contentType, method });
  // This only requests a check, after the event has been sent; the event goes out whether or not
  // the prompt is skipped.
  if (!skipReviewPrompt) store.dispatch(requestReviewPromptCheck('share'));
}

export const logCollectionCreated = () => reports.event('collection_created');
/**
 * One call makes one event, however many cards there are: 40 cards added in bulk are a single
 * event with `card_count` 40. Totals come from adding up the counts, not from counting events.
 */
export const logCardAdded = (method: 'scan' | 'bulk' | 'manual', cardCount: number) =>
  reports.event('card_added', { method, card_count: cardCount });
export const logWatchlistCreated = () => reports.event('watchlist_created');
export const logWatchlistAdd = (method: 'single' | 'bulk', cardCount: number) =>
  reports.event('watchlist_add', { method, card_count: cardCount });

export const logMarketplaceClick = (
  marketplace: 'ebay' | 'tcgplayer' | 'whatnot',
  listing?: 'sold' | 'active',
) => reports.event('marketplace_click', { marketplace, listing });

/**
 * `strip` is any text here, so the compiler won't notice a misspelt one; the same holds for
 * `order` below.
 */
export const logCommunityOpen = (strip: string) => reports.event('community_tile_open', { strip });
export const logCommunitySeeAll = (strip: string) => reports.event('community_see_all', { strip });
export const logCommunitySort = (order: string) => reports.event('community_sort', { order });

export const logExportCollection = () => reports.event('export_collection');
export const logExportCentering = () => reports.event('export_centering');

/**
 * Null and undefined both become 'unknown', so the event always names a trigger.
 */
export const logReviewPromptShown = (trigger?: ReviewTrigger | null) =>
  reports.event('review_prompt_shown', { trigger: trigger ?? 'unknown' });
export const logReviewPromptAnswer = (
  answer: 'love' | 'ok' | 'not_great' | 'dismissed',
  trigger?: ReviewTrigger | null,
) => reports.event('review_prompt_answer', { answer, trigger: trigger ?? 'unknown' });

/** Milliseconds; a span that couldn't be measured is missing. */
export type StartupTiming = Partial<
  Record<'native_launch_ms' | 'bundle_load_ms' | 'js_init_ms' | 'render_ms' | 'tti_ms', number>
>;
/**
 * The object is sent as it is: the keys of `StartupTiming` are the names in the report, and
 * renaming one renames the reported value.
 */
export const logStartupTiming = (timing: StartupTiming) => reports.event('startup_timing', timing);

export const logScreenView = (name: string) =>
  reports.event('screen_view', { screen_name: name, screen_class: name });

export interface OnboardingReport {
  audience: 'fresh' | 'upgrader';
  /**
   * Numbers and texts may be mixed, since they end up joined in one text.
   */
  skippedRegions: readonly (string | number)[];
  languageStepShown: boolean;
  downloadStepShown: boolean;
}
/**
 * Flattens the report into texts and numbers: skipped regions 3 and "jp" become "3,jp", none
 * become an empty text, and a step that was shown counts as 1, otherwise 0.
 */
export const logOnboardingComplete = (report: OnboardingReport) =>
  reports.event('onboarding_complete', {
    audience: report.audience,
    skipped_regions: report.skippedRegions.join(','),
    language_step: Number(report.languageStepShown),
    download_step: Number(report.downloadStepShown),
  });

/**
 * The types don't tie `result` to `action`, so passing it where the system has answered is up to
 * the caller.
 */
export const logNotificationPrompt = (
  source: 'onboarding' | 'settings' | 'settings_social',
  action: 'enable' | 'not_now',
  result?: 'granted' | 'not_granted',
) => reports.event('notification_prompt', { source, action, result });

/**
 * Picks three values by name, so further fields of the summary stay out of the report.
 */
export const logV3ImportComplete = ({ lists, wishlistEntries, parked }: V3MigrationSummary) =>
  reports.event('v3_import_complete', { lists, wishlist_entries: wishlistEntries, parked });
export const logV3ImportFailed = (failures: number) => reports.event('v3_import_failed', { failures });

/**
 * Each field is renamed by hand from camel case; one added to `BootstrapTiming` is not reported
 * until it is listed here.
 */
export const logCatalogBootstrapTiming = (timing: BootstrapTiming) =>
  reports.event('catalog_bootstrap_timing', {
    category: timing.category,
    download_ms: timing.downloadMs,
    wait_ms: timing.waitMs,
    import_ms: timing.importMs,
    bytes: timing.bytes,
    context: timing.context,
  });
