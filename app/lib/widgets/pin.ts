import { widgetHost } from '@platform/widgetHost';
import { ANDROID_WIDGETS, type PendingPin } from './records';
import { widgetStorage } from './storage';

/** "requested": the phone goes on by itself, and asks its user. */
export type PinResult = 'requested' | 'unsupported';

/** Offers a widget of the card for the home screen. The card waits for it, so that the widget knows what it shows. */
export function pinCardWidget(card: PendingPin): PinResult {
  widgetStorage.setPendingPin(card);
  let isTaken = false;
  try {
    isTaken = widgetHost.pin(ANDROID_WIDGETS.card, { itemId: card.itemId });
  } finally {
    if (!isTaken) widgetStorage.clearPendingPin();
  }
  return isTaken ? 'requested' : 'unsupported';
}
