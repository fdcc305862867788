/** The reasons for reporting a collector or a watchlist. */

export interface ReportReason {
  /** The backend's name of the reason. */
  reason: string;
  labelKey: string;
  /** The report has to name one of the collector's public lists. */
  needsList?: boolean;
}

const SPAM: ReportReason = { reason: 'spam', labelKey: 'screens:profile.reasonSpam' };
const OTHER: ReportReason = { reason: 'other', labelKey: 'screens:profile.reasonOther' };

const PROFILE_REPORT_REASONS: readonly ReportReason[] = [
  { reason: 'username', labelKey: 'screens:profile.reasonUsername' },
  { reason: 'avatar', labelKey: 'screens:profile.reasonAvatar' },
  { reason: 'list_text', labelKey: 'screens:profile.reasonListText', needsList: true },
  { reason: 'list_image', labelKey: 'screens:profile.reasonListImage', needsList: true },
  SPAM,
  OTHER,
];

const WATCHLIST_REPORT_REASONS: readonly ReportReason[] = [
  { reason: 'watchlist_text', labelKey: 'screens:profile.reasonWatchlistText' },
  SPAM,
  OTHER,
];

export const reasonsFor = (isWatchlist: boolean, hasLists: boolean): readonly ReportReason[] =>
  isWatchlist
    ? WATCHLIST_REPORT_REASONS
    : PROFILE_REPORT_REASONS.filter(({ needsList }) => hasLists || !needsList);
