/** The features on the pages of the first run, in their order. */
import type { GlyphName } from '@app/components/ui/Icon';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';

/**
 * `satisfies` checks that the glyph names exist and still keeps the literal keys, from which
 * Feature is derived. A plain annotation as Record<string, GlyphName> would widen the keys to
 * string, and a misspelt entry in the tables below would compile.
 */
export const ICONS = {
  analytics: 'chart-box-outline',
  binderScan: 'book-open-page-variant-outline',
  biometricLock: 'fingerprint',
  cardmarket: 'currency-eur',
  centering: 'crop-free',
  chinese: 'translate',
  condition: 'clipboard-check-outline',
  digest: 'newspaper-variant-outline',
  follow: 'account-multiple-plus-outline',
  graded: 'certificate-outline',
  history: 'chart-line',
  homeWidgets: 'widgets-outline',
  leaderboards: 'trophy-outline',
  lists: 'format-list-bulleted',
  market: 'trending-up',
  portfolioHistory: 'chart-areaspline',
  prices: 'tag-outline',
  regions: 'web',
  scanner: 'line-scan',
  sealed: 'cube-outline',
  shareLinks: 'share-variant-outline',
  sold: 'cash-multiple',
  trades: 'swap-horizontal',
  valueHistory: 'chart-line',
  watchlistAlerts: 'bell-ring-outline',
  watchlists: 'star-outline',
  watchlistSharing: 'eye-outline',
} satisfies Record<string, GlyphName>;

export type Feature = keyof typeof ICONS;

export interface FeatureGroup {
  /**
   * Last part of the heading's text key and the React key of its section, so it has to be unique
   * within a table.
   */
  id: string;
  entries: readonly Feature[];
}

export const WELCOME: readonly FeatureGroup[] = [
  { id: 'collect', entries: ['scanner', 'regions', 'lists', 'sealed', 'condition'] },
  { id: 'value', entries: ['prices', 'history', 'market', 'analytics', 'homeWidgets'] },
  { id: 'tools', entries: ['centering', 'binderScan'] },
  { id: 'social', entries: ['follow', 'trades', 'leaderboards', 'shareLinks'] },
];

/**
 * A feature may stand here and in WELCOME, as 'sealed' does: its text is looked up under the
 * page's name, so it needs one for both pages.
 */
export const WHATS_NEW: readonly FeatureGroup[] = [
  { id: 'collect', entries: ['chinese', 'sealed', 'condition', 'graded'] },
  { id: 'value', entries: ['valueHistory', 'portfolioHistory', 'market', 'analytics', 'homeWidgets'] },
  { id: 'tools', entries: ['watchlists', 'centering', 'binderScan', 'biometricLock'] },
  { id: 'social', entries: ['follow', 'trades', 'leaderboards', 'shareLinks', 'watchlistSharing'] },
];

/**
 * Flat, since this page has no headings. With COST_BASIS_SOLD_ENABLED set the spread adds nothing
 * and three entries remain; otherwise 'sold' comes second of four.
 */
export const COMING_SOON: readonly Feature[] = [
  'cardmarket',
  ...(COST_BASIS_SOLD_ENABLED ? [] : ['sold' as const]),
  'watchlistAlerts',
  'digest',
];
