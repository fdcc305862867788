/** One card of a list, with its price and how that changed. */
import type { BoxPart, DrawingPart } from '@platform/widgetHost';
import type { WidgetRow } from '@formats/widgetData';
import { widgetUrl } from '@app/lib/widgets/links';
import type { ListLayout } from '../fitting/lists';
import { METRICS } from '../fitting/metrics';
import {
  column,
  directionColor,
  pick,
  row as rowBox,
  SplitLine,
  SUBTLE,
  TaggedText,
  text,
  TEXT,
  Thumb,
  type TextSpec,
} from '../kit';
import { isDrawableSpark, sparkPart } from '../spark';

const THUMB = { width: METRICS.thumbW, height: METRICS.thumbH };

interface Input extends Pick<ListLayout, 'tier' | 'sparkWidth'> {
  row: WidgetRow;
  dark: boolean;
  style: ListLayout['rowStyle'];
  height: number;
  /** The text size, from 1 to 2. */
  scale: number;
  /** The width that the name may take in a row of one line. */
  lineLeftW?: number;
}

/** A tag beside a name may not push the name out: it gives up what lies beyond its share. */
function limitedTag(tag: TextSpec, scale: number, lineLeftW = Infinity): TextSpec {
  // Keeps 28 units, times the text scale, for the name. With lineLeftW 100 and scale 1.5, the tag
  // may take 100 - 42 = 58. Without lineLeftW the budget is infinite and the tag stays as it is.
  const budget = lineLeftW - Math.ceil(28 * scale);
  // An estimate of 6 units a character, counting the "· " that TaggedText puts in front. At scale
  // 1.5, "1st" makes 5 characters and 45 units, which fits in 58; a tag of nine letters makes 99
  // and is held to 58.
  const natural = Math.ceil(`· ${tag.text}`.length * 6 * scale);
  return natural > budget ? { ...tag, width: Math.max(0, budget) } : tag;
}

/**
 * Lays out picture, text, chart and numbers from left to right. The tier, the style and sparkWidth
 * decide whether price and change get columns of their own or share the lines of the text, so
 * textBlock and numbers must be changed together.
 */
export function MoverRow({ row, dark, tier, style, height, scale, sparkWidth, lineLeftW }: Input): BoxPart {
  const color = directionColor(row.direction, dark);
  const subtle = pick(SUBTLE, dark);
  // Rounded up, so that a line is never lower than its scaled height: at scale 1.5 these are 26
  // and 21.
  const [lineH, smallLineH] = [Math.ceil(17 * scale), Math.ceil(14 * scale)];

  const name: TextSpec = { text: row.name, size: 12, bold: true, color: pick(TEXT, dark) };
  const set: TextSpec = { text: row.setName, size: 10, bold: false, color: subtle };
  const price: TextSpec = { text: row.priceText, size: 10, bold: false, color: subtle };
  // A flat price shows a dash instead of its percentage.
  const change: TextSpec = {
    text: row.direction === 'flat' ? '—' : row.pctText,
    size: 12,
    bold: true,
    color,
  };
  const tag: TextSpec | undefined = row.versionLabel
    ? { text: row.versionLabel, size: 10, bold: true, color: subtle }
    : undefined;
  // A row of one line has no set line to carry the tag, so there it stands beside the name, within
  // its budget. In the other styles it goes with the set.
  const nameTag = tag && style === 'line' ? limitedTag(tag, scale, lineLeftW) : undefined;

  const nameLine = nameTag ? TaggedText(name, nameTag) : text(name);
  const setLine = tag ? TaggedText(set, tag) : text(set);

  // The order of the checks matters. The wide tier comes first, because its change has a column in
  // numbers and must not appear in the name's line as well. The last case has neither chart nor
  // number columns, so both lines carry a figure at their right end.
  function textBlock(): DrawingPart {
    if (tier === 'wide') return column({ grows: true }, nameLine, style !== 'line' && setLine);
    if (style === 'line') return column({ grows: true }, SplitLine(name, change, nameTag));
    if (sparkWidth > 0) return column({ grows: true }, nameLine, setLine);
    return column({ grows: true }, SplitLine(name, change), SplitLine(set, price, tag));
  }

  // A row without a drawable series keeps an empty box of the same size, so its numbers stay in
  // line with those of its neighbours.
  function sparkBox(): DrawingPart {
    const size = { width: sparkWidth, height: height - 2 * METRICS.sparkVInset };
    const margin = { left: METRICS.colGap };
    return isDrawableSpark(row.spark)
      ? sparkPart({ spark: row.spark, ...size, color }, margin)
      : column({ ...size, margin });
  }

  // The widths are fixed and grow with the text scale, which keeps the columns aligned from row to
  // row.
  function numbers(): DrawingPart[] {
    const fitted = { align: 'end', shrinks: 'up' } as const;
    if (tier === 'wide')
      return [
        text(
          { ...price, size: 12, color: pick(TEXT, dark), width: Math.ceil(METRICS.priceCol * scale) },
          { ...fitted, height: lineH, margin: { left: METRICS.colGap } },
        ),
        text({ ...change, width: Math.ceil(METRICS.pctCol * scale) }, { ...fitted, height: lineH }),
      ];
    // Without a chart, textBlock has already put the change into the text.
    if (sparkWidth === 0) return [];
    return [
      column(
        { width: Math.ceil(METRICS.medNumCol * scale), align: 'end', margin: { left: METRICS.colGap } },
        text(change, { ...fitted, width: 'fill', height: lineH }),
        text(price, { ...fitted, width: 'fill', height: smallLineH }),
      ),
    ];
  }

  return rowBox(
    {
      width: 'fill',
      height,
      align: 'center',
      click: { action: 'OPEN_URI', uri: widgetUrl({ kind: 'card', itemId: row.itemId }) },
    },
    style === 'thumb' && Thumb(row.imageUrl, THUMB, dark, { right: METRICS.thumbGap }),
    textBlock(),
    sparkWidth > 0 && sparkBox(),
    ...numbers(),
  );
}
