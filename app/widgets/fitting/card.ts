/**
 * How the card widget is laid out at a size. Several layouts are tried in an order that gives up the age of the data
 * first, then the picture, and the chart last.
 */
import {
  lineFor,
  scaled,
  textSizes,
  widthTier,
  type Metrics,
  type Size,
  type TextSizes,
  type Tier,
} from './metrics';
import { portfolioFit, type PortfolioFitting } from './portfolio';
import {
  boxForFont,
  chartValueFont,
  fontForBox,
  SMALLEST_FONT,
  textBlock,
  valueFont,
  type TextBlockLayout,
  type ValueFont,
} from './value';

interface CardFitting extends Size {
  priced: boolean;
  /** Like `change`, counts only for a card with a price. */
  chart: boolean;
  change?: boolean;
  /** Whether there is an age to mention. */
  caption: boolean;
  fontScale?: number;
}

export interface CardLayout {
  arrangement: 'hero' | 'compact' | 'strip' | 'text';
  pad: number;
  thumbSize: Size | null;
  /** The value stands beside the picture, under the name. */
  thumbFolded: boolean;
  showName: boolean;
  showSet: boolean;
  showChange: boolean;
  showCaption: boolean;
  nameFontSize: number;
  setFontSize: number;
  changeFontSize: number;
  valueFontSize: number;
  valueBoxHeight: number;
  changeInline: boolean;
  changeOffset: number;
  changeSuffix: boolean;
  changeBoxHeight: number;
  textWidth: number;
  changeLineWidth: number;
  chartSize: Size | null;
  chartPlacement: 'below' | 'side' | 'heroRight' | 'heroBelow' | null;
}

const CARD_ASPECT = 63 / 88;
const SET_FONT = 10;

const cardSize = (height: number): Size => ({ width: Math.round(height * CARD_ASPECT), height });
/** The height of the card that fills this width. */
const heightFor = (width: number) => Math.floor(width / CARD_ASPECT);

const area = (layout: CardLayout | null) =>
  layout?.chartSize ? layout.chartSize.width * layout.chartSize.height : 0;

/** The values that all layouts of one widget start from. */
interface Setup extends Size {
  m: Metrics;
  tier: Tier;
  /** Within the padding. */
  inner: Size;
  texts: TextSizes & { setH: number; changeH: number };
  change: boolean;
  fonts: ValueFont;
  fitting: PortfolioFitting;
}

/**
 * A card without a price loses its chart and change here, before a layout is tried. It also starts
 * from the smallest font, so `valueIn` without a chart gives it either exactly that font or
 * nothing.
 */
function setUp({ width, height, priced, chart, change = priced, caption, fontScale }: CardFitting): Setup {
  const m = scaled(fontScale);
  const tier = widthTier(width);
  const texts = textSizes(m, tier, height, fontScale);
  const hasChart = priced && chart;
  const hasChange = priced && change;
  return {
    width,
    height,
    m,
    tier,
    inner: { width: width - 2 * m.pad, height: height - 2 * m.pad },
    texts: { ...texts, setH: lineFor(SET_FONT, fontScale), changeH: hasChange ? texts.changeLineH : 0 },
    change: hasChange,
    fonts: priced ? valueFont(width, height, tier, hasChart) : { grown: SMALLEST_FONT, font: SMALLEST_FONT },
    fitting: { width, height, chart: hasChart, change: hasChange, caption, fontScale },
  };
}

type Decisions = Pick<
  CardLayout,
  'arrangement' | 'thumbSize' | 'showCaption' | 'valueFontSize' | 'valueBoxHeight' | 'textWidth'
> &
  Partial<CardLayout>;

/**
 * Fills up a layout's decisions. The defaults come first, so a decision overrides them; the fonts
 * and the change's suffix and box come last, so no decision can. The suffix depends on the line's
 * width: the 90 pixels at 110×110 are under the 130 it needs at the usual text size.
 */
function layout({ m, texts, change }: Setup, decisions: Decisions): CardLayout {
  const all = {
    pad: m.pad,
    thumbFolded: false,
    showName: true,
    showSet: false,
    showChange: change,
    changeInline: false,
    changeOffset: 0,
    changeLineWidth: decisions.textWidth,
    chartSize: null,
    chartPlacement: null,
    ...decisions,
  };
  return {
    ...all,
    nameFontSize: texts.nameFont,
    setFontSize: SET_FONT,
    changeFontSize: texts.changeFont,
    changeSuffix: all.showChange && all.changeLineWidth >= m.suffixMinW,
    changeBoxHeight: all.showChange ? texts.changeLineH : 0,
  };
}

/** Undefined when the value would be too small to read at a glance. */
function valueIn({ m, fonts }: Setup, hasChart: boolean, available: number): number | undefined {
  // With a chart, no font is refused here. The callers check afterwards whether the value leaves
  // enough height for the chart.
  if (hasChart) return chartValueFont(m, fonts.font, available);
  const fontSize = Math.min(fonts.font, fontForBox(available));
  return fontSize < SMALLEST_FONT ? undefined : fontSize;
}

/** Without a picture, the card widget is laid out like the portfolio widget. */
function thumbless(setup: Setup, caption: boolean): CardLayout {
  const fit = portfolioFit({ ...setup.fitting, caption });
  const { pad, showName, showChange, showCaption, changeInline, changeOffset } = fit;
  const { valueFontSize, valueBoxHeight, textWidth, chartSize } = fit;
  // The suffix is not taken over from the portfolio's layout: `layout` decides it again from the
  // change's line, which is just the right-hand part when the change is inline.
  return layout(setup, {
    ...{ pad, showName, showChange, showCaption, changeInline, changeOffset },
    ...{ valueFontSize, valueBoxHeight, textWidth, chartSize },
    arrangement: 'text',
    thumbSize: null,
    changeLineWidth: changeInline ? fit.rightWidth : textWidth,
    chartPlacement: ({ text: null, stacked: 'below', side: 'side' } as const)[fit.arrangement],
  });
}

function thumblessWithChart(setup: Setup): CardLayout | null {
  const fit = thumbless(setup, false);
  return fit.chartSize && fit;
}

/** A small picture beside the name, with everything else below. */
function compact(setup: Setup, hasChart: boolean, caption: boolean): CardLayout | null {
  const { m, inner, texts } = setup;
  const { nameH, setH, changeH, changeLineH } = texts;
  // With a chart, the age's room is taken off once for all attempts. Without one it is taken off
  // per attempt by `isReserved`, which is never set for a chart, so nothing is taken off twice.
  const height = inner.height - (hasChart && caption ? m.captionH : 0);

  // Beside the picture stand the name and the set's name, the name alone, or, when folded, the
  // name and the value. Null means that the value would be too small, the texts too high or the
  // chart too low.
  function attempt(mode: 'set' | 'name' | 'fold', isReserved: boolean): CardLayout | null {
    const isFolded = mode === 'fold';
    const available = height - (isReserved ? m.captionH : 0);
    const beside = isFolded ? nameH : Math.max(m.thumbH, nameH + (mode === 'set' ? setH : 0));
    // With a chart, the value's font is chosen as if a change line were there, so it does not
    // depend on the change. The height of a missing change goes to the chart below.
    const valueFontSize = valueIn(setup, hasChart, available - beside - (hasChart ? changeLineH : changeH));
    if (valueFontSize === undefined) return null;
    const valueBoxHeight = boxForFont(valueFontSize);
    const head = isFolded ? Math.max(m.thumbH, nameH + valueBoxHeight) : beside;
    const textHeight = head + (isFolded ? 0 : valueBoxHeight) + changeH;
    // Folded at 110×110 with a value box of 32, the head takes 17 + 32 = 49 and the change 17, so
    // 90 − 66 − 4 leaves 20 for the chart. The least allowed is 20 − 4 = 16, since `chartMinH`
    // includes the gap.
    const chartHeight = hasChart ? available - textHeight - m.chartGap : 0;
    if (hasChart ? chartHeight < m.chartMinH - m.chartGap : textHeight > available) return null;

    // A folded picture can grow into the width that the texts do not need, up to the height of the
    // head: at 110×110, 90 − 8 − 56 = 26 pixels allow a height of 36, giving 26×36 instead of
    // 24×33.
    const widest = heightFor(inner.width - m.thumbGap - m.cardTextMinW);
    const thumbSize = cardSize(isFolded ? Math.min(head, Math.max(m.thumbH, widest)) : m.thumbH);
    return layout(setup, {
      arrangement: 'compact',
      thumbSize,
      thumbFolded: isFolded,
      showSet: mode === 'set',
      showCaption: caption && (hasChart || isReserved || textHeight + m.captionH <= inner.height),
      valueFontSize,
      valueBoxHeight,
      textWidth: isFolded ? inner.width - thumbSize.width - m.thumbGap : inner.width,
      changeLineWidth: inner.width,
      ...(hasChart && {
        chartSize: { width: inner.width, height: chartHeight },
        chartPlacement: 'below',
      }),
    });
  }

  const attempts = [attempt('set', false), attempt('name', false), attempt('fold', false)];
  if (caption && !hasChart) attempts.push(attempt('name', true), attempt('fold', true));
  // A layout that shows the age wins over an earlier one that does not. At 110×110, picture, value
  // and change take 33 + 32 + 17 = 82 of 90 pixels, too much for an age of 16; folded they take
  // 66, so that one is chosen.
  return attempts.find((found) => found?.showCaption) ?? attempts.find(Boolean) ?? null;
}

/** A picture as high as the widget, the texts beside it, and the chart at the far side. */
function strip(setup: Setup, hasChart: boolean, caption: boolean): CardLayout | null {
  const { width, height, m, tier, inner, texts, change, fonts } = setup;
  const { nameH, setH, changeH, changeFont } = texts;
  const thumbHeight = (pad: number, side: number) =>
    Math.min(height - 2 * pad, heightFor(width - 2 * pad - m.thumbGap - side - m.cardTextMinW));

  const isRoomy = thumbHeight(m.pad, 0) >= m.thumbH && (!hasChart || inner.height >= m.sideChartMinH);
  const pad = isRoomy ? m.pad : m.tightPad;
  const innerHeight = height - 2 * pad;
  const beside = width - 2 * pad - cardSize(innerHeight).width - m.thumbGap - m.sideGap;
  // At 330×99 the picture is 57 wide, so 330 − 20 − 57 − 8 − 10 = 235 is left and the chart gets
  // 117. At 250×99 it would get 77, under the least width of 96, and the strip is given up.
  const chartWidth = Math.floor(beside * m.sideChartShare);
  if (hasChart && (chartWidth < m.sideChartMinW || innerHeight < m.sideChartMinH)) return null;
  const side = hasChart ? m.sideGap + chartWidth : 0;
  const firstThumb = thumbHeight(pad, side);
  if (firstThumb < m.thumbH) return null;

  // Still includes the padding on both sides, because `textBlock` comes back with a padding of its
  // own.
  const boxWidth = width - cardSize(firstThumb).width - m.thumbGap - side;
  const block = (headH: number, blockHeight = height, withCaption = caption) =>
    textBlock(
      m,
      { nameH: headH, changeH, changeFont, change },
      {
        ...fonts,
        boxWidth,
        inlineWidth: hasChart ? boxWidth : width,
        height: blockHeight,
        caption: withCaption,
        tier,
        keepChange: true,
      },
    );

  // Kept outside `choose` because `showSet` is decided below by whether the chosen block is this
  // very object.
  const withSet = block(nameH + setH);
  function choose(): TextBlockLayout {
    const withName = block(nameH);
    if (!withSet.showName) return withName;
    if (!caption || withSet.showCaption) return withSet;
    if (withName.showCaption) return withName;
    // Leaves out the set's name if that makes room for the age of the data.
    const lower = block(nameH, height - m.captionH, false);
    // The block was laid out in a height reduced by the age's, so `showCaption` can be set by
    // hand. It is taken only if the name stays, the change is as before and, beside a chart, the
    // value keeps its least box.
    const isAsGood =
      lower.showName &&
      lower.showChange === withSet.showChange &&
      (!hasChart || lower.valueBoxHeight >= m.sideMinValueBox);
    return isAsGood ? { ...lower, showCaption: true } : withSet;
  }
  const chosen = choose();
  if (hasChart && ((change && !chosen.showChange) || chosen.valueBoxHeight < m.sideMinValueBox)) return null;

  // The text block may have settled for a narrower padding, so the picture is measured once more.
  // At 110×60 the padding drops from 10 to 6, and the picture grows from 36 to 47 high.
  const lastPad = Math.min(chosen.pad, pad);
  const thumbSize = cardSize(thumbHeight(lastPad, side));
  const textWidth = width - 2 * lastPad - thumbSize.width - m.thumbGap - side;
  const { showName, showChange, showCaption, changeInline, changeOffset } = chosen;
  const { valueFontSize, valueBoxHeight } = chosen;
  return layout(setup, {
    ...{ showName, showChange, showCaption, changeInline, changeOffset, valueFontSize, valueBoxHeight },
    arrangement: 'strip',
    pad: lastPad,
    thumbSize,
    showSet: chosen === withSet,
    textWidth,
    changeLineWidth: changeInline ? Math.floor(textWidth * m.inlineRightShare) : textWidth,
    ...(hasChart && {
      chartSize: { width: chartWidth, height: height - 2 * lastPad },
      chartPlacement: 'side',
    }),
  });
}

/** A large picture with the texts beside it; the chart under the texts, or under both. */
function hero(setup: Setup, hasChart: boolean, caption: boolean): CardLayout | null {
  const { m, inner, texts } = setup;
  const captionH = caption ? m.captionH : 0;
  const largest = Math.min(inner.height, heightFor(Math.floor(inner.width * m.heroThumbShare)));

  function fill(
    available: number,
    showSet: boolean,
    thumbHeight: number,
    placement: 'heroRight' | 'heroBelow',
    isReserved = false,
  ): CardLayout | null {
    const thumbSize = cardSize(thumbHeight);
    const textWidth = inner.width - thumbSize.width - m.heroGap;
    if (thumbHeight < m.thumbH || textWidth < m.cardTextMinW) return null;

    const head = texts.nameH + (showSet ? texts.setH : 0);
    const changeH = hasChart ? texts.changeLineH : texts.changeH;
    const valueFontSize = valueIn(setup, hasChart, available - head - changeH);
    if (valueFontSize === undefined) return null;
    const valueBoxHeight = boxForFont(valueFontSize);
    const textHeight = head + valueBoxHeight + texts.changeH;
    const above = placement === 'heroBelow' ? Math.max(thumbHeight, textHeight) : textHeight;
    const chartHeight = available - above - m.chartGap;
    if (hasChart ? chartHeight < m.chartMinH - m.chartGap : textHeight > available) return null;
    return layout(setup, {
      arrangement: 'hero',
      thumbSize,
      showSet,
      showCaption: caption && (hasChart || isReserved || textHeight + m.captionH <= inner.height),
      valueFontSize,
      valueBoxHeight,
      textWidth,
      ...(hasChart && {
        chartSize: { width: placement === 'heroBelow' ? inner.width : textWidth, height: chartHeight },
        chartPlacement: placement,
      }),
    });
  }

  const right = (showSet: boolean, isReserved = false) =>
    fill(inner.height - (hasChart || isReserved ? captionH : 0), showSet, largest, 'heroRight', isReserved);
  if (!hasChart) {
    const candidates = [right(true), right(false), caption ? right(false, true) : null];
    return candidates.find((found) => found?.showCaption) ?? candidates.find(Boolean) ?? null;
  }

  const beside = right(true) ?? right(false);
  if (largest >= inner.height) return beside;
  const below = (showSet: boolean) =>
    fill(inner.height - captionH, showSet, Math.min(largest, inner.height - m.chartMinH), 'heroBelow');
  const under = below(true) ?? below(false);
  // The larger chart wins, and a tie goes to the one beside. At 400×400 with an age, 380×122 under
  // both is 46360 pixels, less than the 200×240 = 48000 on the right.
  return area(under) > area(beside) ? under : beside;
}

function wideChart(setup: Setup, caption: boolean): CardLayout | null {
  const large = hero(setup, true, caption);
  // A chart of this height is enough to keep the large picture. A lower one, such as 156×16 at
  // 250×110, has to compete by area with the strip's.
  if (large?.chartSize && large.chartSize.height >= setup.m.heroChartPreferH) return large;
  const low = strip(setup, true, caption);
  return area(low) > area(large) ? low : large;
}

function* lowLayouts(setup: Setup) {
  const { chart, caption } = setup.fitting;
  if (chart) {
    yield strip(setup, true, caption);
    yield compact(setup, true, caption);
    // A compact layout fails when the chart and the age do not both fit, so it is retried without
    // the age. The strip needs no such retry, as it can drop the age by itself.
    if (caption) yield compact(setup, true, false);
    yield thumblessWithChart(setup);
  }
  yield strip(setup, false, caption);
  yield compact(setup, false, caption);
}

function* highLayouts(setup: Setup) {
  const { chart, caption } = setup.fitting;
  const isWide = setup.width >= setup.m.heroMinW;
  if (chart) {
    // The layouts with a picture and a chart are tried with the age first and then without it, so
    // the age is given up before the picture.
    for (const withCaption of caption ? [true, false] : [false]) {
      if (isWide) yield wideChart(setup, withCaption);
      yield compact(setup, true, withCaption);
      yield strip(setup, true, withCaption);
    }
    yield thumblessWithChart(setup);
  }
  if (isWide) yield hero(setup, false, caption);
  yield compact(setup, false, caption);
  yield strip(setup, false, caption);
}

export function cardFit(fitting: CardFitting): CardLayout {
  const setup = setUp(fitting);
  const layouts = setup.height < setup.m.cardCompactMinH ? lowLayouts(setup) : highLayouts(setup);
  // The generators work out a layout just when the next one is asked for, so nothing after the
  // first success is computed. `thumbless` never returns null and so ends the search.
  for (const found of layouts) if (found) return found;
  return thumbless(setup, fitting.caption);
}
