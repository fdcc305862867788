import type { Context } from './canvas';
import type { SealedFace } from './faces';
import { write } from './text';

export function paintSealed(context: Context, face: SealedFace): void {
  context.fillStyle = '#36c';
  context.fillRect(100, 40, 280, 400);
  context.fillStyle = '#fff';
  write(context, face.set.name, 240, 200, { size: 40, weight: 900, align: 'center', width: 260 });
}
