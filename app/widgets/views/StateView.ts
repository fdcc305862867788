/** Widgets that have nothing to show say why. */
import type { BoxPart, ClickAction } from '@platform/widgetHost';
import type { MissingState } from '@formats/widgetData';
import { widgetUrl, type WidgetLink } from '@app/lib/widgets/links';
import { MESSAGE_GAP, MESSAGE_PADDING, messageFit } from '../fitting/message';
import { frame, pick, SUBTLE, text, TEXT } from '../kit';
import { wt, type WidgetText } from '../texts';

export type WidgetState = MissingState | 'error';

/**
 * The Record type demands an entry for each state, so a state added to MissingState doesn't
 * compile until it has a line and a link here. A null id names no particular list.
 */
const STATES: Readonly<Record<WidgetState, { line: WidgetText; link: WidgetLink }>> = {
  signed_out: { line: 'signedOut', link: { kind: 'login' } },
  list_missing: { line: 'listMissing', link: { kind: 'list', listId: null } },
  card_missing: { line: 'cardMissing', link: { kind: 'open' } },
  watchlist_missing: { line: 'watchlistMissing', link: { kind: 'watchlist', watchlistId: null } },
  error: { line: 'error', link: { kind: 'open' } },
};

/**
 * Shared by the states and by the view for choosing a card, which differ only in their line and
 * click. messageFit decides from the height and the text scale whether the title is shown and how
 * many lines the message may take.
 */
function message(
  line: WidgetText,
  click: ClickAction,
  dark: boolean,
  height: number,
  fontScale?: number,
): BoxPart {
  const { showTitle, lines } = messageFit(height, fontScale);
  // The pad of 0 has no effect: frame spreads the properties after its own padding, so
  // MESSAGE_PADDING replaces it.
  return frame(
    'column',
    dark,
    0,
    { click, padding: MESSAGE_PADDING, align: 'center', justify: 'center' },
    showTitle && text({ text: 'Varnelle', size: 14, bold: true, color: pick(TEXT, dark) }),
    text(
      { text: wt(line), size: 12, bold: false, color: pick(SUBTLE, dark) },
      { lines, align: 'center', margin: { top: MESSAGE_GAP } },
    ),
  );
}

/**
 * Looks up the line and the link of a state and opens that link on a tap. Choosing a card isn't
 * among the states, because its click needs the widget's id rather than a link.
 */
export function StateView(state: WidgetState, dark: boolean, height: number, fontScale?: number): BoxPart {
  const { line, link } = STATES[state];
  return message(line, { action: 'OPEN_URI', uri: widgetUrl(link) }, dark, height, fontScale);
}

/** A card widget whose card has yet to be chosen. */
export const ChooseCardView = (
  widgetId: number,
  dark: boolean,
  height: number,
  fontScale?: number,
): BoxPart => message('chooseCard', { action: 'OPEN_WIDGET_CONFIG', widgetId }, dark, height, fontScale);
