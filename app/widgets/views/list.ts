/** The part that the two widgets with lists of cards share: everything but their header. */
import type { BoxPart, DrawingPart } from '@platform/widgetHost';
import type { WidgetRow } from '@formats/widgetData';
import { linkForConfig, widgetUrl } from '@app/lib/widgets/links';
import type { WidgetConfig } from '@app/lib/widgets/records';
import type { ListFitting, ListLayout } from '../fitting/lists';
import { textScale } from '../fitting/metrics';
import { caption, captionOf, column, frame, LogoRow, pick, spacer, SUBTLE, text, type Look } from '../kit';
import { isDrawableSpark } from '../spark';
import { MoverRow } from './MoverRow';

/**
 * `Layout` ties the two callbacks together: `header` gets exactly what `fit` returned, so a widget
 * can read fields there that only its own fitting adds, such as `showTally`.
 */
interface List<Layout> {
  data: { rows: WidgetRow[]; asOf: string };
  config: WidgetConfig;
  look: Look;
  fit(fitting: ListFitting): Layout;
  header(layout: Layout): DrawingPart;
  /** Shown instead of the rows when there is no card. */
  emptyText: string;
}

/**
 * Fits twice, because the chart column depends on the visible rows and these depend on a fitting.
 * The first pass, without charts, only tells how many rows fit; the second gives the layout that
 * is drawn.
 */
export function listWidget<Layout extends ListLayout>(list: List<Layout>): BoxPart {
  const { data, config, look, fit, header, emptyText } = list;
  const { dark, width, height, fontScale } = look;
  const age = captionOf(data.asOf, look);
  // Whether there is a caption must be known before fitting, since its line takes height from the
  // rows.
  const fitting = { width, height, fontScale, rows: data.rows.length, caption: age !== null };
  // Only the rows that are seen decide whether there is a column of charts.
  const shown = data.rows.slice(0, fit({ ...fitting, spark: false }).rows);
  // If 4 of 10 rows fit, a chart in the seventh doesn't make room for a column that would stay
  // empty in the four on screen.
  const layout = fit({ ...fitting, spark: shown.some(({ spark }) => isDrawableSpark(spark)) });

  return frame(
    'column',
    dark,
    layout.pad,
    { click: { action: 'OPEN_URI', uri: widgetUrl(linkForConfig(config)) } },
    LogoRow({ marginBottom: 2 }, header(layout)),
    layout.showEmpty &&
      column(
        { grows: true, width: 'fill', justify: 'center' },
        text({ text: emptyText, size: 12, bold: false, color: pick(SUBTLE, dark) }, { lines: 2 }),
      ),
    shown.length > 0 &&
      column(
        { width: 'fill' },
        ...shown.map((row) =>
          MoverRow({
            row,
            dark,
            tier: layout.tier,
            style: layout.rowStyle,
            height: layout.rowHeight,
            scale: textScale(fontScale),
            sparkWidth: layout.sparkWidth,
            lineLeftW: layout.lineLeftW,
          }),
        ),
      ),
    layout.showCaption && !layout.showEmpty && spacer(),
    layout.showCaption && age !== null && caption(age, dark),
  );
}
