/** A set's mark and logo. Both have a light and a dark edge, so that they stand out on any ground. */
import { ellipse, round, angular, type Outline } from './brush';
import { FONT, type Context } from './canvas';
import { trace } from './canvasBrush';
import { css, mix, tone, WHITE, type Colour } from './colour';
import { Dice } from '../dice';
import { TOKENS } from './elements';
import type { SetFace } from './faces';
import { drawMark } from './frame/badge';
import { printable, write } from './text';

/** Around 0, 0, one unit high. */
const SHIELDS: readonly Outline[] = [
  ellipse(0, 0, 0.5),
  angular('0,-.54 .48,-.27 .48,.27 0,.54 -.48,.27 -.48,-.27'),
  round('-.46,-.5! .46,-.5! .5,.24 0,.56! -.5,.24'),
  angular('0,-.56 .56,0 0,.56 -.56,0'),
  round('-.56,-.56 .56,-.56 .56,.56 -.56,.56'),
  angular('-.3,-.5 .3,-.5 .54,0 .3,.5 -.3,.5 -.54,0'),
  round('0,-.6! .56,-.1 .42,.52 -.42,.52 -.56,-.1'),
];

/**
 * The angle grows by 137.5 per symbol, so 0, 1 and 2 stand at 0, 137.5 and 275, far apart in hue.
 */
const colourOf = (symbol: number) => tone(0.56, 0.17, symbol * 137.5);
const DARK: Colour = [30, 24, 48];

/** A set's mark, in a square one unit wide. Marks that follow each other have different shapes and colours. */
export function paintSymbol(context: Context, symbol: number): void {
  // `symbol` must be a whole number from 0 up, since the index has no fallback; with seven
  // shields, symbol 9 takes the one at 2.
  const shield = SHIELDS[symbol % SHIELDS.length]!;
  const colour = colourOf(symbol);
  context.save();
  context.translate(0.5, 0.5);
  context.scale(0.76, 0.76);
  context.beginPath();
  trace(context, shield);
  context.lineJoin = 'round';
  // Strokes lie half outside the path, 0.1 for the dark one and 0.06 for the white. Drawn widest
  // first and then filled over, they leave 0.04 of dark around 0.06 of white.
  for (const [width, edge] of [
    [0.2, css(DARK)],
    [0.12, css(WHITE)],
  ] as const) {
    context.lineWidth = width;
    context.strokeStyle = edge;
    context.stroke();
  }
  const fill = context.createLinearGradient(-0.4, -0.5, 0.3, 0.5);
  fill.addColorStop(0, css(mix(colour, WHITE, 0.25)));
  fill.addColorStop(1, css(mix(colour, DARK, 0.25)));
  context.fillStyle = fill;
  context.fill();
  drawMark(context, TOKENS[symbol % TOKENS.length]!, 0, 0, 0.62, WHITE);
  context.restore();
}

/** A set's name in its own lettering, 480 wide and 200 high. */
export function paintLogo(context: Context, set: SetFace & { series: string }): void {
  // Seeded by the set's id, so that a set keeps its lettering; the draws below must keep their
  // order.
  const dice = new Dice(set.id, 51);
  const colour = colourOf(set.symbol);
  const lines = split(printable(set.name));
  const styles = {
    colour,
    other: tone(0.8, 0.14, set.symbol * 137.5 + dice.pick([40, 60, 180, -50])),
    arch: dice.between(-0.16, 0.2),
  };
  // One line stands at 112. Two stand at 46 and 112 in smaller letters and take the room of the
  // symbol, which is then left out.
  const high = lines.length === 1 ? 104 : 64;
  lines.forEach((line, at) => {
    drawLettering(context, line, 240, (lines.length === 1 ? 112 : 46) + at * 66, high, 424, styles);
  });

  context.save();
  context.translate(212, 1);
  context.scale(56, 56);
  if (lines.length === 1) paintSymbol(context, set.symbol);
  context.restore();
  drawRibbon(context, set.series, 240, 181, colour);
}

interface Lettering {
  colour: Colour;
  other: Colour;
  /** How much larger the letters in the middle are, as a share of their size; below 0 the outer ones are larger. */
  arch: number;
}

function drawLettering(
  context: Context,
  text: string,
  x: number,
  y: number,
  size: number,
  width: number,
  { colour, other, arch }: Lettering,
): void {
  context.save();
  context.font = `900 100px "${FONT}"`;
  context.lang = 'en';
  context.textAlign = 'center';
  const letters = [...text].map((letter) => ({ letter, wide: context.measureText(letter).width }));
  const whole = letters.reduce((sum, { wide }) => sum + wide, 0);
  // The smaller factor wins, so a line shrinks to fit but never grows beyond `size`: if it
  // measures 600, with `size` 104 and `width` 424, it gets 0.707 instead of 1.04. An empty line
  // divides by 0, but the infinite result loses to the other.
  const scale = Math.min(size / 100, width / whole);
  context.translate(x - (whole * scale) / 2, y + size * 0.3);
  context.scale(scale, scale);
  const fill = context.createLinearGradient(0, -74, 0, 4);
  fill.addColorStop(0, css(mix(other, WHITE, 0.45)));
  fill.addColorStop(0.5, css(other));
  fill.addColorStop(0.52, css(colour));
  fill.addColorStop(1, css(mix(colour, DARK, 0.2)));
  context.lineJoin = 'round';
  const layers: (() => void)[] = [
    () => edge(context, 30, css(DARK)),
    () => edge(context, 15, css(WHITE)),
    () => (context.fillStyle = fill),
  ];
  // A layer covers the whole line before the next begins, so that no letter's edge falls on its
  // neighbour's fill. The index decides: the first two are stroked, the third is filled.
  layers.forEach((prepare, layer) => {
    prepare();
    let from = 0;
    for (const { letter, wide } of letters) {
      const middle = (from + wide / 2) / whole - 0.5;
      // `middle` runs from -0.5 to 0.5 along the line. With `arch` 0.2, a letter at the centre
      // grows to 1.1 and one at the very end shrinks to 0.9, upwards from a straight baseline.
      const grown = 1 + arch * (0.5 - 4 * middle * middle);
      context.save();
      context.translate(from + wide / 2, 0);
      context.scale(1, grown);
      if (layer < 2) context.strokeText(letter, 0, 0);
      else context.fillText(letter, 0, 0);
      context.restore();
      from += wide;
    }
  });
  context.restore();
}

function edge(context: Context, width: number, colour: string): void {
  context.lineWidth = width;
  context.strokeStyle = colour;
}

function drawRibbon(context: Context, text: string, x: number, y: number, colour: Colour): void {
  context.beginPath();
  trace(
    context,
    angular([x - 150, y - 14, x + 150, y - 14, x + 138, y, x + 150, y + 14, x - 150, y + 14, x - 138, y]),
  );
  edge(context, 7, css(WHITE));
  context.stroke();
  context.fillStyle = css(mix(colour, DARK, 0.5));
  context.fill();
  context.fillStyle = css(WHITE);
  write(context, text.toUpperCase(), x, y + 6.5, { size: 18, weight: 800, align: 'center', width: 250 });
}

/** Long names stand on two lines, as even as their words allow. */
function split(name: string): string[] {
  const words = name.split(' ');
  if (name.length <= 12 || words.length === 1) return [name];
  // Tries a break in each gap. "Gardens of the Moon" gives longest lines of 11, 10 and 14, so it
  // breaks after "of"; on a tie the earlier break stays. Two words or more are left here, so
  // `reduce` has a first element.
  const breaks = words
    .slice(1)
    .map((_, at) => [words.slice(0, at + 1).join(' '), words.slice(at + 1).join(' ')]);
  const longest = (lines: string[]) => Math.max(...lines.map((line) => line.length));
  return breaks.reduce((best, lines) => (longest(lines) < longest(best) ? lines : best));
}
