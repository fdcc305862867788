import { at } from './brush';
import type { Context } from './canvas';
import { CanvasBrush } from './canvasBrush';
import { tone } from './colour';
import { Dice } from './dice';
import { drawToken, type Token } from './elements';
import type { SetFace } from './faces';
import { write } from './text';

const TOKENS: readonly Token[] = [
  'leaf',
  'flame',
  'drop',
  'bolt',
  'eye',
  'rock',
  'moon',
  'gear',
  'blossom',
  'scale',
  'star',
];

/** A set's mark, in a square one unit wide. */
export function paintSymbol(context: Context, symbol: number): void {
  const dice = new Dice(symbol, 21);
  drawToken(
    at(new CanvasBrush(context), { x: 0.5, y: 0.5, size: 0.8 }),
    dice.pick(TOKENS),
    tone(0.7, 0.15, dice.between(0, 360)),
  );
}

export function paintLogo(context: Context, set: SetFace & { series: string }): void {
  context.fillStyle = '#c33';
  write(context, set.name, 240, 120, { size: 70, weight: 900, align: 'center', width: 460 });
}
