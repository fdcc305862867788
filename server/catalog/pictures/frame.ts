/** What is printed around and over a card's drawing. */
import type { Context } from './canvas';
import type { CardFace } from './faces';
import { write } from './text';

export function drawFrame(context: Context, face: CardFace): void {
  context.fillStyle = 'rgba(255,255,255,0.85)';
  context.fillRect(0, 0.78, 1, 0.7);
  context.fillStyle = '#222';
  write(context, face.name, 0.06, 0.09, { size: 0.06, weight: 900, width: 0.7 });
}
