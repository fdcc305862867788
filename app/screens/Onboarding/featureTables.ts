/** What the pages of the first run tell, in the order in which they tell it. */
import type { GlyphName } from '@app/components/Icon';

/**
 * A row carries its own glyph, so a feature that stands in two tables has it written out twice. To
 * change the icon of 'sealed', for example, both WELCOME and WHATS_NEW have to be edited.
 */
export interface Feature {
  /** The last part of its text's key. */
  id: string;
  /**
   * Checked against the known glyphs when compiling. The id is a plain string, so a misspelt one
   * compiles.
   */
  icon: GlyphName;
}

export interface FeatureGroup {
  /**
   * Has to be unique within its table, where it is what tells one group from another.
   */
  id: string;
  entries: readonly Feature[];
}

/**
 * Sixteen features in four groups. Eleven of them come again in WHATS_NEW, where they keep the
 * same glyphs and stay in the group of the same id.
 */
export const WELCOME: readonly FeatureGroup[] = [
  {
    id: 'collect',
    entries: [
      { id: 'scanner', icon: 'line-scan' },
      { id: 'regions', icon: 'web' },
      { id: 'lists', icon: 'format-list-bulleted' },
      { id: 'sealed', icon: 'cube-outline' },
      { id: 'condition', icon: 'clipboard-check-outline' },
    ],
  },
  {
    id: 'value',
    entries: [
      { id: 'prices', icon: 'tag-outline' },
      { id: 'history', icon: 'chart-line' },
      { id: 'market', icon: 'trending-up' },
      { id: 'analytics', icon: 'chart-box-outline' },
      { id: 'homeWidgets', icon: 'widgets-outline' },
    ],
  },
  {
    id: 'tools',
    entries: [
      { id: 'centering', icon: 'crop-free' },
      { id: 'binderScan', icon: 'book-open-page-variant-outline' },
    ],
  },
  {
    id: 'social',
    entries: [
      { id: 'follow', icon: 'account-multiple-plus-outline' },
      { id: 'trades', icon: 'swap-horizontal' },
      { id: 'leaderboards', icon: 'trophy-outline' },
      { id: 'shareLinks', icon: 'share-variant-outline' },
    ],
  },
];

/**
 * Has the same four group ids in the same order as WELCOME. Seven of its eighteen features are not
 * in that table, among them 'graded' and 'biometricLock'. 'valueHistory' is an id of its own
 * beside 'history' there, though both use the 'chart-line' glyph.
 */
export const WHATS_NEW: readonly FeatureGroup[] = [
  {
    id: 'collect',
    entries: [
      { id: 'chinese', icon: 'translate' },
      { id: 'sealed', icon: 'cube-outline' },
      { id: 'condition', icon: 'clipboard-check-outline' },
      { id: 'graded', icon: 'certificate-outline' },
    ],
  },
  {
    id: 'value',
    entries: [
      { id: 'valueHistory', icon: 'chart-line' },
      { id: 'portfolioHistory', icon: 'chart-areaspline' },
      { id: 'market', icon: 'trending-up' },
      { id: 'analytics', icon: 'chart-box-outline' },
      { id: 'homeWidgets', icon: 'widgets-outline' },
    ],
  },
  {
    id: 'tools',
    entries: [
      { id: 'watchlists', icon: 'star-outline' },
      { id: 'centering', icon: 'crop-free' },
      { id: 'binderScan', icon: 'book-open-page-variant-outline' },
      { id: 'biometricLock', icon: 'fingerprint' },
    ],
  },
  {
    id: 'social',
    entries: [
      { id: 'follow', icon: 'account-multiple-plus-outline' },
      { id: 'trades', icon: 'swap-horizontal' },
      { id: 'leaderboards', icon: 'trophy-outline' },
      { id: 'shareLinks', icon: 'share-variant-outline' },
      { id: 'watchlistSharing', icon: 'eye-outline' },
    ],
  },
];

/**
 * A flat list without groups, so its type is Feature and not FeatureGroup. None of these ids
 * occurs in the two tables above.
 */
export const COMING_SOON: readonly Feature[] = [
  { id: 'cardmarket', icon: 'currency-eur' },
  { id: 'sold', icon: 'cash-multiple' },
  { id: 'watchlistAlerts', icon: 'bell-ring-outline' },
  { id: 'digest', icon: 'newspaper-variant-outline' },
];
