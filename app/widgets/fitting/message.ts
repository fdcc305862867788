/** How much of a message a widget without data has room for. */
import { METRICS, textScale } from './metrics';

export const MESSAGE_PADDING = { horizontal: 12, vertical: 8 };
export const MESSAGE_GAP = 2;

export function messageFit(height: number, fontScale?: number): { showTitle: boolean; lines: number } {
  const scale = textScale(fontScale);
  const showTitle = height >= 72 * scale;
  const title = showTitle ? Math.ceil(19 * scale) : 0;
  const room = height - 2 * MESSAGE_PADDING.vertical - MESSAGE_GAP - title;
  const lines = Math.floor(room / Math.ceil(METRICS.lineH * scale));
  return { showTitle, lines: Math.min(4, Math.max(1, lines)) };
}
