/** How the portfolio widget is laid out at a size. */
import { scaled, textSizes, widthTier, type Size } from './metrics';
import { boxForFont, chartValueFont, textBlock, valueFont, type TextBlockLayout } from './value';

export interface PortfolioFitting extends Size {
  /** Whether there is a line to draw, a change to tell, and an age to mention. */
  chart: boolean;
  change: boolean;
  caption: boolean;
  fontScale?: number;
}

export interface PortfolioLayout extends TextBlockLayout {
  /** The chart below the texts, to their right, or none. */
  arrangement: 'text' | 'stacked' | 'side';
  nameFontSize: number;
  changeFontSize: number;
  changeBoxHeight: number;
  textWidth: number;
  chartSize: Size | null;
}

const area = (size?: Size | null) => (size ? size.width * size.height : 0);

export function portfolioFit(fitting: PortfolioFitting): PortfolioLayout {
  const { width, height, chart, change, caption, fontScale } = fitting;
  const m = scaled(fontScale);
  const tier = widthTier(width);
  const { nameFont, nameH, changeFont, changeLineH } = textSizes(m, tier, height, fontScale);
  const changeH = change ? changeLineH : 0;
  const fonts = valueFont(width, height, tier, chart);
  const texts = { nameH, changeH, changeFont, change };
  const sizes = { nameFontSize: nameFont, changeFontSize: changeFont, changeBoxHeight: changeH };
  const inner = width - 2 * m.pad;

  function stacked(): PortfolioLayout | null {
    const top = 2 * m.pad + nameH + (caption ? m.captionH : 0);
    // The font is chosen as though the change had its line, so the value does not resize with it;
    // without a change, that line's height goes to the chart.
    const valueFontSize = chartValueFont(m, fonts.font, height - top - changeLineH);
    const valueBoxHeight = boxForFont(valueFontSize);
    const chartHeight = height - top - changeH - valueBoxHeight - m.chartGap;
    // The gap is already taken off, so the least chart is 20 − 4 = 16 high.
    if (chartHeight < m.chartMinH - m.chartGap) return null;
    return {
      ...sizes,
      arrangement: 'stacked',
      pad: m.pad,
      showName: true,
      showChange: change,
      changeInline: false,
      changeSuffix: inner >= m.suffixMinW,
      changeOffset: 0,
      rightWidth: 0,
      showCaption: caption,
      valueFontSize,
      valueBoxHeight,
      textWidth: inner,
      chartSize: { width: inner, height: chartHeight },
    };
  }

  function side(): PortfolioLayout | null {
    const chartWidth = Math.floor((inner - m.sideGap) * m.sideChartShare);
    if (chartWidth < m.sideChartMinW || height - 2 * m.pad < m.sideChartMinH) return null;
    // At 250 wide the chart gets (230 − 10) / 2 = 110, and 250 − 10 − 110 = 130 remains for the
    // texts with their padding, which gives a text width of 110 at a padding of 10.
    const boxWidth = width - m.sideGap - chartWidth;
    const block = textBlock(m, texts, { ...fonts, boxWidth, height, caption, tier, keepChange: true });
    // The side layout is refused when the change was dropped or the value's box fell below 31, so
    // a chart at the side never costs either.
    if ((change && !block.showChange) || block.valueBoxHeight < m.sideMinValueBox) return null;
    return {
      ...sizes,
      ...block,
      arrangement: 'side',
      textWidth: boxWidth - 2 * block.pad,
      chartSize: { width: chartWidth, height: height - 2 * block.pad },
    };
  }

  if (chart) {
    const [below, beside] = [stacked(), side()];
    // A failed attempt counts as an area of 0, and a tie goes to the chart below. If both failed,
    // `best` is null and the text layout follows.
    const best = area(below?.chartSize) >= area(beside?.chartSize) ? below : beside;
    if (best) return best;
  }
  // The last resort has no null result; it gives the whole width to the texts.
  const block = textBlock(m, texts, { ...fonts, boxWidth: width, height, caption, tier, keepChange: false });
  return { ...sizes, ...block, arrangement: 'text', textWidth: width - 2 * block.pad, chartSize: null };
}
