/** The large value of a widget, and the block of name, value and change around it. */
import { METRICS, type Metrics, type Tier } from './metrics';

/** The smallest font size of the value. The name is left out before the value shrinks below it. */
export const SMALLEST_FONT = 22;
const BASE_FONT: Readonly<Record<Tier, number>> = { narrow: SMALLEST_FONT, medium: 26, wide: 30 };

const LINE = 1.36;

/** The height of the box in which a value of this font size stands. */
export const boxForFont = (fontSize: number): number => Math.round(LINE * fontSize) + 2;

/** The largest font whose box is no higher; 0 or less when there is none. */
export function fontForBox(height: number): number {
  let fontSize = Math.floor((height - 2) / LINE) + 1;
  while (fontSize > 0 && boxForFont(fontSize) > height) fontSize--;
  return fontSize;
}

export interface ValueFont {
  /** `grown` is as large as the widget's size allows; `font` is that within the usual limits. */
  grown: number;
  font: number;
}

export function valueFont(width: number, height: number, tier: Tier, hasChart: boolean): ValueFont {
  const room = Math.min(height * METRICS.valueHeightShare, width * (hasChart ? 0.16 : 0.2));
  const grown = Math.floor(room / LINE);
  return { grown, font: Math.min(METRICS.valueFontMax, Math.max(BASE_FONT[tier], grown)) };
}

/** The font size of a value above a chart, which leaves the chart its minimum height. */
export const chartValueFont = (m: Metrics, font: number, available: number): number =>
  Math.max(SMALLEST_FONT, Math.min(font, fontForBox(available - m.chartMinH)));

export interface TextBlockLayout {
  pad: number;
  showName: boolean;
  showChange: boolean;
  /** The change stands to the right of the value instead of below it. */
  changeInline: boolean;
  /** There is room to name the period of the change. */
  changeSuffix: boolean;
  /** How far below the top of the value an inline change begins, and how wide it is. */
  changeOffset: number;
  rightWidth: number;
  showCaption: boolean;
  valueFontSize: number;
  valueBoxHeight: number;
}

interface Texts {
  nameH: number;
  /** The height of the change's line, 0 without a change. */
  changeH: number;
  changeFont: number;
  change: boolean;
}

interface BlockOptions extends ValueFont {
  boxWidth: number;
  /** Decides whether a change may stand beside the value; the box's own width when it isn't given. */
  inlineWidth?: number;
  height: number;
  caption: boolean;
  tier: Tier;
  /** Prefers tighter padding to leaving out the change. */
  keepChange: boolean;
}

export function textBlock(m: Metrics, texts: Texts, options: BlockOptions): TextBlockLayout {
  const { nameH, changeH, changeFont, change } = texts;
  const { boxWidth, inlineWidth = boxWidth, height, caption, font, grown, tier, keepChange } = options;
  const mayBeInline = change && inlineWidth >= m.inlineMinWidth;
  const room = height - 2 * m.pad - nameH - changeH;
  const base = BASE_FONT[tier];

  const block = (
    parts: Pick<TextBlockLayout, 'pad' | 'showName' | 'showChange' | 'changeInline' | 'showCaption'>,
    valueFontSize: number,
    valueBoxHeight: number,
  ): TextBlockLayout => {
    const inner = boxWidth - 2 * parts.pad;
    const rightWidth = parts.changeInline ? Math.floor(inner * m.inlineRightShare) : 0;
    const lower = Math.round((valueFontSize - changeFont) * 1.055);
    return {
      ...parts,
      changeSuffix: (rightWidth || inner) >= m.suffixMinW,
      changeOffset: parts.changeInline ? Math.max(0, Math.min(lower, valueBoxHeight - changeH)) : 0,
      rightWidth,
      valueFontSize,
      valueBoxHeight,
    };
  };

  const fitsBelow = room >= boxForFont(base);
  if (fitsBelow || (mayBeInline && room + changeH >= boxForFont(base))) {
    const valueFontSize = Math.min(font, Math.max(base, fontForBox(room)));
    const valueBoxHeight = boxForFont(valueFontSize);
    const used = 2 * m.pad + nameH + valueBoxHeight + (fitsBelow ? changeH : 0);
    const showCaption = caption && used + m.captionH <= height;
    const parts = { pad: m.pad, showName: true, showChange: change, changeInline: !fitsBelow, showCaption };
    return block(parts, valueFontSize, valueBoxHeight);
  }

  // From here on there is no room for the name.
  const fontSize = Math.max(tier === 'wide' ? 26 : SMALLEST_FONT, Math.min(grown, fontForBox(room)));
  const box = boxForFont(fontSize);
  const stacked = 2 * m.pad + box + changeH;
  const changeInline = mayBeInline || (change && inlineWidth >= METRICS.inlineMinWidth && stacked > height);
  const nameless = (pad: number, showChange: boolean, showCaption: boolean, valueBox: number) =>
    block(
      { pad, showName: false, showChange: change && showChange, changeInline, showCaption },
      Math.min(fontSize, fontForBox(valueBox)),
      valueBox,
    );

  if (keepChange && !changeInline) {
    const pad = stacked <= height ? m.pad : m.tightPad;
    const valueBox = Math.min(box, height - 2 * pad - changeH);
    const used = 2 * pad + valueBox + changeH;
    if (valueBox >= m.sideMinValueBox)
      return nameless(pad, true, caption && used + m.captionH <= height, valueBox);
  }

  const showChange = (changeInline && box >= changeH) || stacked <= height;
  const used = 2 * m.pad + box + (showChange && !changeInline ? changeH : 0);
  if (used <= height)
    return nameless(m.pad, showChange, caption && showChange && used + m.captionH <= height, box);
  const cut = Math.max(m.minValueBox, Math.min(box, height - 2 * m.tightPad));
  return nameless(m.tightPad, changeInline && cut >= changeH, false, cut);
}
