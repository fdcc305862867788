/** The card widget: the price of one card, and its change in a week. */
import type { BoxPart, DrawingPart } from '@platform/widgetHost';
import type { CardPayload } from '@formats/widgetData';
import { widgetUrl } from '@app/lib/widgets/links';
import { cardFit } from '../fitting/card';
import { METRICS, type Size } from '../fitting/metrics';
import {
  caption,
  captionOf,
  column,
  directionColor,
  frame,
  LogoRow,
  pick,
  row,
  spacer,
  SUBTLE,
  text,
  TEXT,
  Thumb,
  THUMB_BORDER_DARK,
  thumbRadius,
  type Look,
} from '../kit';
import { isDrawableSpark, sparkPart } from '../spark';
import { wt } from '../texts';
import { valueParts } from './value';

/** On a dark background, a card with a black edge needs a line around it. */
function thumb(uri: string | null, size: Size, right: number, isDark: boolean): DrawingPart {
  // The margin belongs to the outermost part only. In the dark scheme that is the overlap, so the
  // picture inside gets none; otherwise the gap would count twice.
  const margin = { right };
  if (!isDark) return Thumb(uri, size, isDark, margin);
  const radius = thumbRadius(size.width);
  // Has the size and radius of the picture, so the border follows its rounded corners. It comes
  // last among the overlap's children.
  const edge = column({ ...size, radius, border: { width: 1, color: THUMB_BORDER_DARK } });
  return { type: 'overlap', ...size, margin, children: [Thumb(uri, size, isDark), edge] };
}

/**
 * Tells cardFit which pieces exist, builds those that it grants room, and puts them together in
 * one of three ways: hero, a row, or a column. Pieces without room are false or null, and the
 * boxes of the kit drop such children.
 */
export function CardWidget({ data, ...look }: Look & { data: CardPayload }): BoxPart {
  const { dark, width, height, fontScale } = look;
  // Without a price there is neither change nor chart, whatever else the data holds. Only null
  // counts as no price.
  const priced = data.priceText !== null;
  const change = (priced && data.change) || null;
  const spark = priced && isDrawableSpark(data.chart) ? data.chart : null;
  const age = captionOf(data.asOf, look);
  const fit = cardFit({
    ...{ width, height, fontScale, priced },
    chart: spark !== null,
    change: change !== null,
    caption: age !== null,
  });

  const name =
    fit.showName &&
    LogoRow({}, text({ text: data.name, size: fit.nameFontSize, bold: true, color: pick(TEXT, dark) }));
  const set =
    fit.showSet &&
    text({ text: data.setName, size: fit.setFontSize, bold: false, color: pick(SUBTLE, dark) });
  // The words for a missing price take the value's place, in the subtle colour.
  const [value, changeLine] = valueParts(
    fit,
    { text: data.priceText ?? wt('noPrice'), color: pick(priced ? TEXT : SUBTLE, dark), change },
    dark,
  );
  const ageLine = fit.showCaption && age !== null && caption(age, dark);
  // Without a change the direction is undefined, and the line gets the subtle colour. A chart at
  // the side needs no top margin, because a column of its own makes the gap there.
  const chart =
    spark &&
    fit.chartSize &&
    sparkPart(
      { spark, ...fit.chartSize, color: directionColor(change?.direction, dark) },
      fit.chartPlacement === 'side' ? undefined : { top: METRICS.chartGap },
    );
  // A function, since the gap to the text is wider or narrower by arrangement. It gives a falsy
  // value when there is no room for the picture.
  const picture = (gap: number) => fit.thumbSize && thumb(data.imageUrl, fit.thumbSize, gap, dark);
  /** The age stands at the bottom edge. */
  const foot = [chart, chart && ageLine && spacer(), ageLine];

  const uri = widgetUrl({ kind: 'card', itemId: data.itemId });
  const click = { action: 'OPEN_URI', uri } as const;

  // The chart and the age stand either in the text column or, with heroBelow, under the whole row.
  // The two spreads exclude each other, so neither piece is drawn twice.
  if (fit.arrangement === 'hero') {
    const isBelow = fit.chartPlacement === 'heroBelow';
    return frame(
      'column',
      dark,
      fit.pad,
      { click, justify: isBelow ? 'start' : 'center' },
      row(
        { width: 'fill', align: fit.chartPlacement === 'heroRight' ? 'start' : 'center' },
        picture(METRICS.heroGap),
        column({ width: fit.textWidth }, name, set, value, changeLine, ...(isBelow ? [] : [chart, ageLine])),
      ),
      ...(isBelow ? foot : []),
    );
  }

  // With a name, the spacer pushes the value to the lower edge while name and set stay at the top.
  // Without one there is no spacer, and the rest is centred.
  if (fit.arrangement === 'strip' || fit.chartPlacement === 'side')
    return frame(
      'row',
      dark,
      fit.pad,
      { click, align: 'center' },
      picture(METRICS.thumbGap),
      column(
        { width: fit.textWidth, height: 'fill', justify: fit.showName ? 'start' : 'center' },
        name,
        set,
        fit.showName && spacer(),
        value,
        changeLine,
        ageLine,
      ),
      chart && column({ width: METRICS.sideGap, height: 'fill' }),
      chart,
    );

  // When the picture is folded, the value takes the place of the set beside it, and is therefore
  // left out of the column below. The set is drawn only in the compact head; a plain column has
  // just the name.
  const head =
    fit.arrangement === 'compact'
      ? row(
          { width: 'fill', align: 'center' },
          picture(METRICS.thumbGap),
          column({ grows: true }, name, fit.thumbFolded ? value : set),
        )
      : name;
  // With a chart, the content starts at the top and the spacer in foot moves the age to the bottom
  // edge. Without one, everything is centred and foot holds at most the age.
  return frame(
    'column',
    dark,
    fit.pad,
    { click, justify: chart ? 'start' : 'center' },
    head,
    !fit.thumbFolded && value,
    changeLine,
    ...foot,
  );
}
