/** How many rows of a list fit into a widget, and in which form. */
import { METRICS, scaled, textScale, widthTier, type Metrics, type Size, type Tier } from './metrics';

/** With a picture; in one line; or in two lines without a picture. */
type RowStyle = 'thumb' | 'line' | 'two';

interface RowChoice {
  rows: number;
  style: RowStyle;
  height: number;
}

export interface ListFitting extends Size {
  /** How many rows the data has. */
  rows: number;
  /** Whether there is an age to mention. */
  caption: boolean;
  /** Whether one of the rows that will be shown has a line to draw. */
  spark: boolean;
  fontScale?: number;
}

export interface ListLayout {
  tier: Tier;
  pad: number;
  rows: number;
  rowStyle: RowStyle;
  rowHeight: number;
  showCaption: boolean;
  showEmpty: boolean;
  /** 0 for none. */
  sparkWidth: number;
  /** The width that the left text of a one-line row may take. */
  lineLeftW: number;
}

function pickRows(m: Metrics, rows: number, available: number, isNarrow: boolean): RowChoice {
  const fitting = (height: number) => Math.max(0, Math.min(rows, Math.floor(available / height)));
  if (isNarrow && rows > 0 && fitting(m.rowTwoH) === rows) return { rows, style: 'two', height: m.rowTwoH };
  // One row with a picture looks lost where two without would fit.
  const wanted = Math.min(2, rows);
  const withPicture = fitting(m.rowH);
  if (!isNarrow && withPicture >= wanted) return { rows: withPicture, style: 'thumb', height: m.rowH };
  const inLines = fitting(m.rowTextH);
  return { rows: isNarrow ? inLines : Math.min(wanted, inLines), style: 'line', height: m.rowTextH };
}

function listFit(m: Metrics, headerH: number, fitting: ListFitting): ListLayout {
  const { width, height, rows, caption, spark, fontScale } = fitting;
  const widest = widthTier(width);
  const pad = height >= 2 * m.pad + headerH ? m.pad : m.tightPad;
  const top = 2 * pad + headerH;
  const pick = (available: number) => pickRows(m, rows, available, widest === 'narrow');

  let showCaption = caption && top + m.captionH <= height;
  let choice = pick(height - top - (showCaption ? m.captionH : 0));
  if (showCaption && choice.rows === 0) {
    const withoutCaption = pick(height - top);
    if (withoutCaption.rows > 0) {
      showCaption = false;
      choice = withoutCaption;
    }
  }

  const inner = width - 2 * pad;
  const grown = (length: number) => Math.ceil(length * textScale(fontScale));
  const numbers = grown(m.priceCol) + grown(m.pctCol);
  const picture = choice.style === 'thumb' ? m.thumbW + m.thumbGap : 0;
  // With large text the columns of numbers would leave the names no room.
  const isCrowded = widest === 'wide' && inner - picture - numbers - m.colGap < m.nameMinW;
  const tier = isCrowded ? 'medium' : widest;

  function sparkWidth(): number {
    if (!spark || tier === 'narrow' || (tier === 'medium' && choice.style !== 'thumb')) return 0;
    const taken = picture + (tier === 'wide' ? numbers : grown(m.medNumCol)) + 2 * m.colGap + m.nameMinW;
    const granted = Math.min(Math.floor(inner * m.sparkShare), inner - taken);
    return granted >= m.sparkMinW ? granted : 0;
  }
  const granted = sparkWidth();

  return {
    tier,
    pad,
    rows: choice.rows,
    rowStyle: choice.style,
    rowHeight: choice.height,
    showCaption,
    showEmpty: rows === 0 && top + m.emptyH + (showCaption ? m.captionH : 0) <= height,
    sparkWidth: granted,
    lineLeftW:
      tier === 'wide'
        ? inner - numbers - m.colGap - (granted > 0 ? granted + m.colGap : 0)
        : inner - grown(52),
  };
}

export function moversFit(fitting: ListFitting): ListLayout {
  const m = scaled(fitting.fontScale);
  return listFit(m, m.moversHeaderH, fitting);
}

interface WatchlistLayout extends ListLayout {
  /** Whether the header has room for how many rose and fell. */
  showTally: boolean;
}

export function watchlistFit({
  tallyDigits = 4,
  ...fitting
}: ListFitting & { tallyDigits?: number }): WatchlistLayout {
  const m = scaled(fitting.fontScale);
  const layout = listFit(m, m.watchHeaderH, fitting);
  const tally = Math.ceil((m.tallyBase + m.tallyDigit * tallyDigits) * textScale(fitting.fontScale));
  const nameWidth = fitting.width - 2 * layout.pad - METRICS.logo - METRICS.logoGap - tally;
  return { ...layout, showTally: nameWidth >= m.headerNameMinW };
}
