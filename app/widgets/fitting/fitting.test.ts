/*
 * Pins down the layout arithmetic of the widgets at given sizes, with nothing drawn. The tables
 * for portfolio, movers and card give a size as text, the options that differ from a common base,
 * and the part of the layout that must come out; the body merges the options over the base and
 * calls one fitting function. Sizes on either side of a limit show where one layout gives way to
 * another. A change to a shared length in `METRICS` can move expected numbers in several tables at
 * once.
 */
import { expect, test } from 'vitest';
import { cardFit } from './card';
import { moversFit, watchlistFit } from './lists';
import { effectiveSize, textScale, widthTier } from './metrics';
import { messageFit } from './message';
import { portfolioFit } from './portfolio';

test('sizes that the home screen does not know are the usual ones', () => {
  // A missing scale or NaN counts as 1; 0.5 is raised to 1 and 3 is lowered to 2.
  expect([undefined, NaN, 0.5, 1.3, 3].map(textScale)).toEqual([1, 1, 1, 1.3, 2]);
  // A width of 0 discards the height of 180 too, because a size is used only when both lengths are
  // positive.
  expect(effectiveSize('card', 0, 180)).toEqual({ width: 110, height: 110 });
  expect(effectiveSize('portfolio', 180, 120)).toEqual({ width: 180, height: 120 });
  expect([169, 170, 319, 320].map(widthTier)).toEqual(['narrow', 'medium', 'medium', 'wide']);
});

const size = (text: string) => {
  const [width, height] = text.split('×').map(Number) as [number, number];
  return { width, height };
};

const CHART = { chart: true };
const AGE = { caption: true };

// At 110×110 a stacked chart gets what padding, name, change, value and gap leave: 110 − 20 − 17 −
// 17 − 32 − 4 = 20. An age would take 16 of that, so the case with both has no chart.
test.each([
  ['110×110', {}, { arrangement: 'text', valueFontSize: 22, valueBoxHeight: 32, textWidth: 90 }],
  ['110×110', CHART, { arrangement: 'stacked', valueFontSize: 22, chartSize: size('90×20') }],
  ['110×110', { ...CHART, ...AGE }, { arrangement: 'text', showCaption: true, chartSize: null }],
  ['250×110', CHART, { arrangement: 'side', textWidth: 110, changeSuffix: false, chartSize: size('110×90') }],
  ['250×250', CHART, { nameFontSize: 13, changeFontSize: 14, valueFontSize: 29, chartSize: size('230×146') }],
  ['250×250', { ...CHART, ...AGE }, { showCaption: true, chartSize: size('230×130') }],
  ['110×50', {}, { showName: false, showChange: false, pad: 6, valueFontSize: 22, valueBoxHeight: 32 }],
  ['110×40', {}, { pad: 6, valueFontSize: 19, valueBoxHeight: 28 }],
])('the portfolio at %s with %j', (widget, more, expected) => {
  const usual = { ...size(widget), chart: false, change: true, caption: false };
  expect(portfolioFit({ ...usual, ...more })).toMatchObject(expected);
});

// At 250×110 the header and padding leave 71 pixels: one row of 36 with a picture, or two of 24 in
// lines. As one is fewer than the two wanted, lines win.
test.each([
  ['250×110', { rows: 10 }, { rows: 2, rowStyle: 'line', rowHeight: 24, sparkWidth: 0, lineLeftW: 178 }],
  ['250×250', { rows: 10 }, { rows: 5, rowStyle: 'thumb', rowHeight: 36, sparkWidth: 41 }],
  ['350×110', { rows: 10 }, { rows: 2, rowStyle: 'line', sparkWidth: 59, lineLeftW: 119 }],
  ['110×110', { rows: 2 }, { rows: 2, rowStyle: 'two', rowHeight: 32 }],
  ['110×110', { rows: 10 }, { rows: 2, rowStyle: 'line' }],
  ['250×60', { rows: 3, caption: true }, { rows: 0, showCaption: true, showEmpty: false }],
  ['250×110', { rows: 0 }, { showEmpty: true }],
  ['250×110', { rows: 10, fontScale: 2 }, { rows: 1, rowStyle: 'line', rowHeight: 41, lineLeftW: 126 }],
  // Columns for the numbers would take all of it.
  ['320×250', { rows: 10, fontScale: 2 }, { tier: 'medium', rows: 2, rowStyle: 'thumb' }],
])('the movers at %s with %j', (widget, more, expected) => {
  expect(moversFit({ ...size(widget), caption: false, spark: true, ...more })).toMatchObject(expected);
});

test('the counts of a watchlist show where its name keeps room', () => {
  const fit = { height: 110, rows: 1, caption: false, spark: false };
  expect(watchlistFit({ ...fit, width: 250, tallyDigits: 2 }).showTally).toBe(true);
  // Without `tallyDigits` the counts are reckoned with four digits, 64 wide, so 110 − 20 − 20 − 64
  // leaves 6 for the name, which needs 44.
  expect(watchlistFit({ ...fit, width: 110 }).showTally).toBe(false);
});

// The rows at 220×100 and 220×99 lie on either side of the height where the low layouts take over;
// 219 is one short of the width a hero needs.
test.each([
  ['110×110', {}, { arrangement: 'compact', showSet: true, thumbSize: size('24×33'), textWidth: 90 }],
  ['110×110', AGE, { thumbFolded: true, thumbSize: size('26×36'), textWidth: 56, showCaption: true }],
  ['110×110', CHART, { thumbFolded: true, chartSize: size('90×20'), chartPlacement: 'below' }],
  ['110×110', { ...CHART, ...AGE }, { chartSize: size('90×20'), showCaption: false }],
  [
    '110×110',
    { ...CHART, priced: false },
    { showSet: true, valueFontSize: 22, showChange: false, chartSize: null },
  ],
  [
    '250×110',
    {},
    { arrangement: 'hero', showSet: true, thumbSize: size('64×90'), textWidth: 156, valueFontSize: 26 },
  ],
  ['250×110', AGE, { arrangement: 'hero', showSet: false, showCaption: true }],
  ['250×110', CHART, { chartPlacement: 'heroRight', chartSize: size('156×16'), valueFontSize: 25 }],
  ['220×100', CHART, { arrangement: 'hero', chartSize: null, thumbSize: size('57×80') }],
  ['220×99', {}, { arrangement: 'strip', thumbSize: size('57×79'), showName: true, valueFontSize: 26 }],
  ['250×99', CHART, { arrangement: 'text', chartSize: size('110×79'), chartPlacement: 'side' }],
  [
    '330×99',
    { ...CHART, ...AGE },
    {
      arrangement: 'strip',
      showSet: false,
      valueFontSize: 30,
      chartSize: size('117×79'),
      showCaption: false,
    },
  ],
  [
    '400×400',
    CHART,
    { showSet: true, thumbSize: size('170×238'), valueFontSize: 47, chartSize: size('380×138') },
  ],
  ['400×400', { ...CHART, ...AGE }, { chartPlacement: 'heroRight', chartSize: size('200×240') }],
  ['219×300', { ...CHART, ...AGE }, { showSet: true, chartSize: size('199×169'), showCaption: true }],
  [
    '110×60',
    {},
    { arrangement: 'strip', pad: 6, thumbSize: size('34×47'), showName: false, valueFontSize: 21 },
  ],
  ['110×110', { ...CHART, fontScale: 2 }, { arrangement: 'text', thumbSize: null, chartSize: null }],
])('the card at %s with %j', (widget, more, expected) => {
  const usual = { ...size(widget), priced: true, chart: false, caption: false };
  expect(cardFit({ ...usual, ...more })).toMatchObject(expected);
});

// The title costs lines: at 70 high, 52 pixels hold three lines of 17, while at 72 the title takes
// 19 and the remaining 35 hold two.
test.each([
  [70, 1, false, 3],
  [72, 1, true, 2],
  [110, 1, true, 4],
  [110, 2, false, 2],
  [150, 2, true, 2],
  [40, 1, false, 1],
])('a message %s high at text size %s', (height, fontScale, showTitle, lines) => {
  expect(messageFit(height, fontScale)).toEqual({ showTitle, lines });
});
