// Home-screen widgets in many sizes, for people and journeys to look at. The address chooses which: ?kind=card (or
// portfolio, movers, watchlist), ?scheme=dark, ?scale=2 (the text size), ?age=3 (hours), ?data=none (or long).
import '@fontsource/nunito/latin-400.css';
import '@fontsource/nunito/latin-700.css';
import type { DrawingPart } from '@platform/widgetHost';
import { showDrawing } from '@platform/widgetHost/render';
import type { SparkSeries, WidgetChange, WidgetRow } from '@formats/widgetData';
import { CardWidget } from '@app/widgets/views/CardWidget';
import { MoversWidget } from '@app/widgets/views/MoversWidget';
import { PortfolioWidget } from '@app/widgets/views/PortfolioWidget';
import { WatchlistWidget } from '@app/widgets/views/WatchlistWidget';

/**
 * Each width is combined with each height, which makes 70 widgets.
 */
const WIDTHS = [110, 150, 180, 220, 250, 320, 400];
const HEIGHTS = [40, 60, 80, 99, 110, 150, 180, 250, 320, 400];

const asked = new URLSearchParams(location.search);
/**
 * Without the parameter the scale is 1. The same number goes to the view, which lays out, and to
 * showDrawing, which draws, so the two agree on the size of text.
 */
const fontScale = Number(asked.get('scale') ?? 1);
const data = asked.get('data');
/**
 * Any other value, or none, leaves both false and gives the ordinary data.
 */
const [isLong, isEmpty] = [data === 'long', data === 'none'];

/**
 * Read once, so that all widgets and the time of their data are measured from the same moment.
 */
const nowMs = Date.now();
/**
 * An age of 3 puts the data 10,800,000 ms before now. The age must be a number, since toISOString
 * throws on an invalid date.
 */
const asOf = new Date(nowMs - Number(asked.get('age') ?? 0) * 3_600_000).toISOString();

/**
 * Dividing by 23 makes the 24 points run from exactly 0 to exactly 1. The wave adds at most 0.3
 * either way and the slope 0.1, so y stays between 0.1 and 0.9. The shift gives each row a curve
 * of its own.
 */
const series = (shift: number): SparkSeries => {
  const x = Array.from({ length: 24 }, (_, index) => index / 23);
  return { x, y: x.map((at) => 0.5 + 0.3 * Math.sin(at * 7 + shift) + 0.2 * (at - 0.5)) };
};

/**
 * Pictures are drawn in place, so none has to be fetched. The encoding is needed because a bare
 * percent sign, as in the hsl colours, would be read as the start of an escape in a data address.
 */
const picture = (hue: number) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 63 88"><rect width="63" height="88" fill="hsl(${hue} 45% 45%)"/>` +
      `<rect x="6" y="12" width="51" height="38" fill="hsl(${hue} 50% 75%)"/></svg>`,
  )}`;

const change: WidgetChange = isLong
  ? { direction: 'down', absText: 'CHF 123,456.78', pctText: '12.34%' }
  : { direction: 'up', absText: '$12.80', pctText: '4.1%' };

const NAMES = [
  'Ember Fox',
  'Thistle Knight of the Quiet Marsh',
  'Moonlit Heron',
  'Copper Wyrm',
  'Brook Sprite',
];
/**
 * The names repeat after five rows, so rowKey and itemId tell the rows apart. Row 1, for instance,
 * costs $8.31 and has -4.7% and 'down'. Rows 0, 3, 6 and 9 have a version label; for the others
 * false is spread, which adds no key at all. The missing curve and the missing picture fall in
 * different rows, 3 and 2.
 */
const rows: WidgetRow[] = Array.from({ length: 10 }, (_, index) => ({
  itemId: index + 1,
  rowKey: String(index),
  name: NAMES[index % NAMES.length]!,
  setName: index % 2 ? 'Tides' : 'Echoes of the Northern Lantern',
  priceText: isLong ? 'CHF 12,345.67' : `$${(index * 7.31 + 1).toFixed(2)}`,
  pctText: isLong ? '+1,234.5%' : `${index % 3 === 1 ? '-' : '+'}${(index * 3.7 + 1).toFixed(1)}%`,
  direction: (['up', 'down', 'up', 'flat'] as const)[index % 4]!,
  ...(index % 3 === 0 && { versionLabel: index ? 'Reverse Holofoil · PSA 10' : 'PSA 9' }),
  spark: index === 3 ? null : series(index),
  imageUrl: index === 2 ? null : picture(index * 40),
}));

const answer = { success: true, asOf } as const;
/**
 * Takes the properties of CardWidget without its data: what the loop below supplies for any kind.
 * A property added to CardWidget therefore has to be supplied there too.
 */
type Look = Parameters<typeof CardWidget>[0] extends infer All ? Omit<All, 'data'> : never;

/**
 * Each entry joins the common look with data of its kind. With ?data=none, what may be missing
 * becomes null or an empty list, while the portfolio keeps its value and the card its name.
 */
const views: Record<string, (look: Look) => DrawingPart> = {
  portfolio: (look) =>
    PortfolioWidget({
      ...look,
      config: { kind: 'portfolio', listId: null },
      data: {
        ...answer,
        type: 'portfolio',
        valueText: isLong ? 'CHF 12,345,678.90' : '$1,234.56',
        listName: isLong ? 'Everything that my grandfather has left me' : null,
        change: isEmpty ? null : change,
        chart: isEmpty ? null : series(0),
      },
    }),
  card: (look) =>
    CardWidget({
      ...look,
      data: {
        ...answer,
        type: 'card',
        itemId: 1,
        name: isLong ? NAMES[1]! : NAMES[0]!,
        setName: isLong ? 'Echoes of the Northern Lantern' : 'Tides',
        priceText: isEmpty ? null : isLong ? 'CHF 123,456.78' : '$312.40',
        change: isEmpty ? null : change,
        chart: isEmpty ? null : series(0),
        imageUrl: isEmpty ? null : picture(20),
      },
    }),
  movers: (look) =>
    MoversWidget({
      ...look,
      config: { kind: 'movers', source: 'market', region: null },
      data: {
        ...answer,
        type: 'movers',
        source: 'market',
        region: isLong ? 'jp' : null,
        rows: isEmpty ? [] : rows,
      },
    }),
  // The counts are fixed and not taken from the rows, so the long case can show three digits with
  // only ten rows.
  watchlist: (look) =>
    WatchlistWidget({
      ...look,
      config: { kind: 'watchlist', watchlistId: null },
      data: {
        ...answer,
        type: 'watchlist',
        watchlistId: null,
        watchlistName: isLong ? 'Wait until they are cheap again' : null,
        rows: isEmpty ? [] : rows,
        upCount: isEmpty ? 0 : isLong ? 128 : 6,
        downCount: isEmpty ? 0 : 3,
      },
    }),
};

/**
 * The kind must be one of the four keys above. The exclamation mark only quiets the type check,
 * and another name would fail when view is first called.
 */
const view = views[asked.get('kind') ?? 'portfolio']!;
const dark = asked.get('scheme') === 'dark';

for (const height of HEIGHTS)
  for (const width of WIDTHS) {
    // The figure enters the document before anything is drawn, so showDrawing works on an element
    // that already has its place and size.
    const figure = document.createElement('figure');
    const widget = document.createElement('div');
    widget.style.cssText = `width: ${width}px; height: ${height}px`;
    const words = document.createElement('figcaption');
    words.textContent = `${width} × ${height}`;
    figure.append(widget, words);
    document.body.append(figure);
    // The widget is called as a plain function and returns a description, which the next line
    // turns into elements. Giving ?age at all marks the data as stale, even with 0. Clicks are
    // only logged.
    const drawing = view({ dark, width, height, fontScale, stale: asked.has('age'), nowMs });
    showDrawing(widget, drawing, { fontScale, click: (action) => console.log(JSON.stringify(action)) });
  }
