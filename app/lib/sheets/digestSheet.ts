/** The feed opens the cards of one event by this request; the sheet stands once beside the tabs. */
import type { FeedItem } from '@app/services/social';
import { createSheetRequestStore, type SheetRequest } from './sheetRequest';

export type DigestEvent = Extract<FeedItem, { kind: 'digest' }>;

export interface DigestPayload {
  owner: unknown;
  event: DigestEvent;
  onPressCard: (itemId: number) => void;
}

export type DigestRequest = SheetRequest<DigestPayload>;

export const digestSheet = createSheetRequestStore<DigestPayload>();
