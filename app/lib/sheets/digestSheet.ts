/** The feed opens the cards of one event by this request; the sheet stands once beside the tabs. */
import type { FeedItem } from '@app/services/social';
import { createSheetRequestStore } from './sheetRequest';

export type DigestEvent = Extract<FeedItem, { kind: 'digest' }>;

export interface DigestPayload {
  owner: unknown;
  event: DigestEvent;
  onPressCard: (itemId: number) => void;
}

export const digestSheet = createSheetRequestStore<DigestPayload>();
