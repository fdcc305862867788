/** The portfolio widget: the value of the collection or of one list, and its change in a week. */
import type { BoxPart } from '@platform/widgetHost';
import type { PortfolioPayload } from '@formats/widgetData';
import { widgetUrl } from '@app/lib/widgets/links';
import type { WidgetConfig } from '@app/lib/widgets/records';
import { METRICS } from '../fitting/metrics';
import { portfolioFit } from '../fitting/portfolio';
import {
  caption,
  captionOf,
  column,
  directionColor,
  frame,
  LogoRow,
  nameText,
  pick,
  spacer,
  SUBTLE,
  TEXT,
  type Look,
} from '../kit';
import { isDrawableSpark, sparkPart } from '../spark';
import { wt } from '../texts';
import { valueParts } from './value';

interface Input extends Look {
  data: PortfolioPayload;
  config: Extract<WidgetConfig, { kind: 'portfolio' }>;
}

/**
 * Tells portfolioFit which pieces exist, builds those that it grants room, and stacks them or sets
 * the chart beside the text. Pieces without room are falsy and are dropped by the frame.
 */
export function PortfolioWidget({ data, config, ...look }: Input): BoxPart {
  const { dark, width, height, fontScale } = look;
  const spark = isDrawableSpark(data.chart) ? data.chart : null;
  const age = captionOf(data.asOf, look);
  // Turns undefined into null, so that the one comparison with null below covers both.
  const change = data.change ?? null;
  const fit = portfolioFit({
    ...{ width, height, fontScale },
    chart: spark !== null,
    change: change !== null,
    caption: age !== null,
  });

  // A list without a name of its own is shown under the words for all lists.
  const name = fit.showName && LogoRow({}, nameText(data.listName, wt('allLists'), fit.nameFontSize, look));
  // An inline change has only the part to the right of the value; below the value it may use the
  // whole width of the text.
  const [value, changeLine] = valueParts(
    { ...fit, changeLineWidth: fit.changeInline ? fit.rightWidth : fit.textWidth },
    { text: data.valueText, color: pick(TEXT, dark), change },
    dark,
  );
  const ageLine = fit.showCaption && age !== null && caption(age, dark);
  // The dashed baseline shows at which level the series began. Only a stacked chart needs a top
  // margin, since beside the text a separate column makes the gap.
  const chart =
    spark &&
    fit.chartSize &&
    sparkPart(
      {
        spark,
        ...fit.chartSize,
        color: directionColor(change?.direction, dark),
        baseline: pick(SUBTLE, dark),
      },
      fit.arrangement === 'stacked' ? { top: METRICS.chartGap } : undefined,
    );

  // The link follows the configured list, not the name that came with the data.
  const uri = widgetUrl({ kind: 'list', listId: config.listId });
  const click = { action: 'OPEN_URI', uri } as const;
  // Needs a chart that is really drawn; without one, the column below is used even if the fit says
  // "side". The spacer keeps the name at the top and the value at the bottom, and without a name
  // the text is centred.
  if (chart && fit.arrangement === 'side')
    return frame(
      'row',
      dark,
      fit.pad,
      { click, align: 'center' },
      column(
        { width: fit.textWidth, height: 'fill', justify: fit.showName ? 'start' : 'center' },
        name,
        fit.showName && spacer(),
        value,
        changeLine,
        ageLine,
      ),
      column({ width: METRICS.sideGap, height: 'fill' }),
      chart,
    );
  // With a chart, the content starts at the top and the spacer moves the age to the bottom edge.
  // Without one, the pieces are centred together.
  return frame(
    'column',
    dark,
    fit.pad,
    { click, justify: chart ? 'start' : 'center' },
    name,
    value,
    changeLine,
    chart,
    chart && ageLine && spacer(),
    ageLine,
  );
}
