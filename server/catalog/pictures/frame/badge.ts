import { at } from '../brush';
import type { Context } from '../canvas';
import { CanvasBrush } from '../canvasBrush';
import { css, mix, tone, WHITE, type Colour } from '../colour';
import { drawToken, elementColour, type Element, type Token } from '../elements';

/** Draws without ink and light: at a badge's size they would only blur it. */
class FlatBrush extends CanvasBrush {
  override solid(outline: Parameters<CanvasBrush['solid']>[0], colour: Colour): void {
    this.fill(outline, { colour });
  }
}

/** A type's shape in white on a disc of its colour. */
export function drawBadge(context: Context, element: Element, x: number, y: number, size: number): void {
  const colour = elementColour(element);
  context.save();
  context.beginPath();
  context.arc(x, y, size / 2, 0, 2 * Math.PI);
  context.fillStyle = css(mix(colour, tone(0.3, 0.05, element.hue), 0.25));
  context.fill();
  context.lineWidth = size * 0.07;
  context.strokeStyle = css(WHITE, 0.9);
  context.stroke();
  drawMark(context, element.token, x, y, size * 0.62, WHITE);
  context.restore();
}

export function drawMark(
  context: Context,
  token: Token,
  x: number,
  y: number,
  size: number,
  colour: Colour,
): void {
  drawToken(at(new FlatBrush(context), { x, y, size }), token, colour);
}
