/** The cards of one watchlist or of all, with how many rose and fell. */
import type { BoxPart } from '@platform/widgetHost';
import type { WatchlistPayload } from '@formats/widgetData';
import type { WidgetConfig } from '@app/lib/widgets/records';
import { watchlistFit } from '../fitting/lists';
import { GAIN, LOSS, nameText, pick, ShrinkRow, SUBTLE, text, type Look } from '../kit';
import { wt } from '../texts';
import { listWidget } from './list';

export function WatchlistWidget({
  data,
  config,
  ...look
}: Look & { data: WatchlistPayload; config: WidgetConfig }): BoxPart {
  const { dark } = look;
  const name = nameText(data.watchlistName, wt('allWatchlists'), 13, look);
  const part = (words: string, colors: typeof GAIN) =>
    text({ text: words, size: 12, bold: true, color: pick(colors, dark) }, { margin: { left: 4 } });
  const { upCount, downCount } = data;
  // A count of zero takes the subtle color, so green and red stand only for cards that did rise or
  // fall.
  const tally = [
    part('·', SUBTLE),
    part(`${upCount}▲`, upCount === 0 ? SUBTLE : GAIN),
    part(`${downCount}▼`, downCount === 0 ? SUBTLE : LOSS),
  ];
  // Counts the digits of both numbers together: 12 risen and 3 fallen give "123", so 3. The
  // fitting gets this length along with the sizes, since wider numbers leave less room for the
  // name.
  const tallyDigits = `${upCount}${downCount}`.length;

  return listWidget({
    ...{ data, config, look },
    fit: (fitting) => watchlistFit({ ...fitting, tallyDigits }),
    // The name shares its row with the tally only if the fitted layout says so. Otherwise it
    // stands alone.
    header: ({ showTally }) => (showTally ? ShrinkRow(name, ...tally) : name),
    emptyText: wt(data.watchlistId === null ? 'watchlistsEmpty' : 'watchlistEmpty'),
  });
}
