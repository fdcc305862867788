/** The sheets that profiles open: a report to the moderators, and the cards that somebody has for the user. */
import type { PublicListSummary, SocialCardRef } from '@app/services/social';
import { createSheetRequestStore } from './sheetRequest';

export interface ReportPayload {
  owner: unknown;
  /** The reported user, named as the screen names them. */
  userId: string;
  name: string;
  /** Their public lists, of which one may be what the report is about. */
  lists: readonly PublicListSummary[];
  /** The report is about this watchlist of theirs, which may have been opened by a link with a key. */
  watchlist?: { id: number; key: string | null };
  /** Called when the user was blocked along with the report. */
  onBlocked: () => void;
}

export interface OverlapPayload {
  owner: unknown;
  items: readonly SocialCardRef[];
  onPressCard: (itemId: number) => void;
}

export const reportSheet = createSheetRequestStore<ReportPayload>();
export const overlapSheet = createSheetRequestStore<OverlapPayload>();
