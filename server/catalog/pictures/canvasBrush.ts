/** Paints a drawing on a canvas, with the ink and light that a hash doesn't need. */
import { boundsOf, type Brush, type Outline, type Paint } from './brush';
import type { Context } from './canvas';
import { css, mix, WHITE, type Colour } from './colour';
import { INK, INK_WIDTH, inkOf } from './ink';

/**
 * Opacity goes into the colours, and `solid` undoes its clip and shift, so neither carries over to
 * the next call.
 */
export class CanvasBrush implements Brush {
  readonly fine = true;

  /** The canvas must be scaled so that one unit is a card's width. */
  constructor(private readonly context: Context) {}

  fill(outline: Outline, paint: Paint): void {
    this.context.fillStyle = this.#style(outline, paint);
    this.context.beginPath();
    trace(this.context, outline);
    this.context.fill();
  }

  solid(outline: Outline, colour: Colour): void {
    const { context } = this;
    const [left, top, right, bottom] = boundsOf(outline);
    const size = Math.min(right - left, bottom - top);
    const shadow = mix(colour, INK, 0.28);
    context.beginPath();
    trace(context, outline);
    context.lineJoin = 'round';
    // The stroke is centred on the outline. The fill that follows covers its inner half, which
    // leaves ink of `INK_WIDTH` outside.
    context.lineWidth = 2 * INK_WIDTH;
    context.strokeStyle = css(inkOf(colour));
    context.stroke();
    context.fillStyle = css(shadow);
    context.fill();

    // The lit side is the same shape, moved towards the light: what it leaves free is the shade.
    const shift = Math.min(0.022, size * 0.16);
    context.save();
    // Clips to the unmoved outline, which is still the current path, so the shifted copy can't
    // spill over the ink.
    context.clip();
    const light = context.createLinearGradient(left, top, left + (right - left) * 0.4, bottom);
    light.addColorStop(0, css(mix(colour, WHITE, 0.3)));
    light.addColorStop(0.45, css(colour));
    light.addColorStop(1, css(mix(colour, shadow, 0.25)));
    context.fillStyle = light;
    // The shift grows with the shape's smaller side up to 0.022: a side of 0.1 gives 0.016, and
    // from 0.1375 the limit holds.
    context.translate(-shift * 0.8, -shift);
    context.beginPath();
    trace(context, outline);
    context.fill();
    context.restore();
  }

  glow(x: number, y: number, radius: number, colour: Colour, alpha: number): void {
    const { context } = this;
    const light = context.createRadialGradient(x, y, 0, x, y, radius);
    // The opacity falls smoothly, to about 41% of `alpha` at 0.6 and to 0 at the rim, so the
    // corners of the filled square stay invisible.
    for (const distance of [0, 0.2, 0.4, 0.6, 0.8, 1]) {
      light.addColorStop(distance, css(colour, alpha * (1 - distance ** 2) ** 2));
    }
    context.fillStyle = light;
    context.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
  }

  line(points: readonly number[], width: number, colour: Colour, alpha = 1): void {
    const { context } = this;
    context.beginPath();
    context.moveTo(points[0]!, points[1]!);
    // Inner points only pull the curve, which passes through the midpoints between them; the last
    // piece ends on the last point itself. Two points never enter the loop and get a straight line
    // below.
    for (let at = 2; at < points.length - 2; at += 2) {
      const [x, y, nextX, nextY] = points.slice(at, at + 4) as [number, number, number, number];
      const last = at === points.length - 4;
      context.quadraticCurveTo(x, y, last ? nextX : (x + nextX) / 2, last ? nextY : (y + nextY) / 2);
    }
    if (points.length === 4) context.lineTo(points[2]!, points[3]!);
    context.lineCap = 'round';
    context.lineWidth = width;
    context.strokeStyle = css(colour, alpha);
    context.stroke();
  }

  #style(outline: Outline, { colour, to, along, alpha = 1 }: Paint) {
    if (!to) return css(colour, alpha);
    // An ellipse's bounds use its larger radius both ways, so a flat one shows only the middle of
    // the gradient: radii of 0.2 and 0.05 show a quarter.
    const [left, top, , bottom] = along ? [0, 0, 0, 0] : boundsOf(outline);
    const gradient = this.context.createLinearGradient(...(along ?? ([left, top, left, bottom] as const)));
    gradient.addColorStop(0, css(colour, alpha));
    gradient.addColorStop(1, css(to, alpha));
    return gradient;
  }
}

/**
 * Adds the closed outline to the current path; the caller begins the path and paints it.
 */
export function trace(context: Context, outline: Outline): void {
  if ('ellipse' in outline) {
    const [x, y, across, down, turn] = outline.ellipse;
    // A canvas rejects negative radii.
    context.ellipse(x, y, Math.abs(across), Math.abs(down), turn, 0, 2 * Math.PI);
    return;
  }
  const { points, round } = outline;
  const end = points.length;
  if (!round) {
    context.moveTo(points[0]!, points[1]!);
    for (let at = 2; at < end; at += 2) context.lineTo(points[at]!, points[at + 1]!);
  } else {
    // Starts halfway between the last and first points, where the loop's final curve ends too. A
    // doubled point is its own midpoint, so the curve reaches it and forms a corner.
    context.moveTo((points[end - 2]! + points[0]!) / 2, (points[end - 1]! + points[1]!) / 2);
    for (let at = 0; at < end; at += 2) {
      const x = points[at]!;
      const y = points[at + 1]!;
      context.quadraticCurveTo(x, y, (x + points[(at + 2) % end]!) / 2, (y + points[(at + 3) % end]!) / 2);
    }
  }
  context.closePath();
}
