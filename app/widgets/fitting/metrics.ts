/**
 * The lengths by which widgets are laid out. The home screen gives a widget any size, and nothing can be measured before
 * it is drawn, so everything is reckoned from these: in pixels of the phone, and in font sizes at the usual text size.
 */
import type { WidgetKind } from '@app/lib/widgets/records';

export const METRICS = {
  pad: 10,
  /** Where the usual padding leaves too little room. */
  tightPad: 6,
  radius: 16,

  /** Heights of what holds text; these grow with the text size. */
  lineH: 17,
  captionH: 16,
  moversHeaderH: 19,
  watchHeaderH: 21,
  emptyH: 34,
  rowH: 36,
  rowTwoH: 32,
  rowTextH: 24,

  thumbW: 24,
  thumbH: 33,
  thumbGap: 8,
  logo: 14,
  logoGap: 6,

  /** The smallest box of the value, alone and beside a chart. */
  minValueBox: 16,
  sideMinValueBox: 31,
  valueFontMax: 48,
  valueHeightShare: 0.3,
  /** From this height on, names and changes are written larger. */
  largeTextMinH: 200,

  /** A change beside its value needs this width, and gets this share of it. */
  inlineMinWidth: 300,
  inlineRightShare: 0.45,
  /** The period after a change needs this much of a line. */
  suffixMinW: 130,

  /** Sparklines in the rows of a list. */
  sparkShare: 0.18,
  sparkMinW: 32,
  sparkVInset: 6,
  priceCol: 72,
  pctCol: 64,
  medNumCol: 56,
  colGap: 8,
  nameMinW: 56,

  chartMinH: 20,
  chartGap: 4,
  sideChartMinW: 96,
  sideChartMinH: 36,
  sideChartShare: 0.5,
  sideGap: 10,

  /** The card widget: below this height the wide, low layouts come first. */
  cardCompactMinH: 100,
  heroMinW: 220,
  heroThumbShare: 0.45,
  heroGap: 10,
  heroChartPreferH: 28,
  cardTextMinW: 56,

  /** The counts of risers and fallers in the header of a watchlist. */
  tallyBase: 34,
  tallyDigit: 7.5,
  headerNameMinW: 44,
} as const;

export type Metrics = { readonly [Name in keyof typeof METRICS]: number };

export const DEFAULT_SIZE: Readonly<Record<WidgetKind, Size>> = {
  portfolio: { width: 110, height: 110 },
  movers: { width: 250, height: 110 },
  card: { width: 110, height: 110 },
  watchlist: { width: 250, height: 110 },
};

export interface Size {
  width: number;
  height: number;
}

/** The widget's size, or a usual one: a home screen that hasn't measured the widget yet reports none, or half of it. */
export const effectiveSize = (kind: WidgetKind, width?: number, height?: number): Size =>
  width && height && width > 0 && height > 0 ? { width, height } : DEFAULT_SIZE[kind];

/** Layouts follow the user's text size from 1 to 2. */
export const textScale = (fontScale?: number): number =>
  Number.isFinite(fontScale) ? Math.min(2, Math.max(1, fontScale!)) : 1;

export function scaled(fontScale?: number): Metrics {
  const scale = textScale(fontScale);
  const grown = (length: number) => Math.ceil(length * scale);
  return {
    ...METRICS,
    lineH: grown(17),
    captionH: grown(14) + 2,
    moversHeaderH: grown(17) + 2,
    watchHeaderH: lineFor(13, scale) + 2,
    emptyH: grown(34),
    rowH: Math.max(36, grown(30) + 6),
    rowTwoH: grown(30) + 2,
    rowTextH: grown(17) + 7,
    inlineMinWidth: Math.round(300 * scale),
    suffixMinW: Math.round(130 * scale),
    cardTextMinW: grown(56),
    headerNameMinW: grown(44),
  };
}

export type Tier = 'narrow' | 'medium' | 'wide';

export const widthTier = (width: number): Tier => (width < 170 ? 'narrow' : width < 320 ? 'medium' : 'wide');

/** The height of a line in this font size. */
export const lineFor = (fontSize: number, fontScale?: number): number =>
  Math.ceil(((17 * fontSize) / 12) * textScale(fontScale));

export interface TextSizes {
  nameFont: number;
  nameH: number;
  changeFont: number;
  changeLineH: number;
}

export function textSizes(m: Metrics, tier: Tier, height: number, fontScale?: number): TextSizes {
  const isLarge = height >= m.largeTextMinH && tier !== 'narrow';
  const [nameFont, changeFont] = isLarge ? [13, 14] : [12, 12];
  return {
    nameFont,
    nameH: lineFor(nameFont, fontScale),
    changeFont,
    changeLineH: lineFor(changeFont, fontScale),
  };
}
