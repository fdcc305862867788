/** A card for the centering tool: its borders are known, and its back is one that the app knows. */
import { CARD_H, CARD_W, CENTERING_BACK_HASHES } from '@platform/vision/centering';
import { paintBack } from '../../platform/vision/centering/testing/backPicture';

const PIXELS_PER_MM = 16;

/** In millimetres. Left and right are 60/40. */
const BORDERS = { left: 3, right: 2, top: 2.9, bottom: 3.1 };

export function drawMeasuredCard(face: 'front' | 'back'): Promise<ImageBitmap> {
  const canvas = new OffscreenCanvas(CARD_W * PIXELS_PER_MM, CARD_H * PIXELS_PER_MM);
  const on = canvas.getContext('2d')!;
  on.scale(PIXELS_PER_MM, PIXELS_PER_MM);
  on.fillStyle = face === 'front' ? '#f4cf3f' : '#27408f';
  on.fillRect(0, 0, CARD_W, CARD_H);
  const { left, right, top, bottom } = BORDERS;
  on.beginPath();
  on.rect(left, top, CARD_W - left - right, CARD_H - top - bottom);
  on.clip();
  if (face === 'front') drawFront(on);
  else drawBack(on);
  return createImageBitmap(canvas);
}

function drawFront(on: OffscreenCanvasRenderingContext2D) {
  const ground = on.createLinearGradient(0, 0, 0, CARD_H);
  ground.addColorStop(0, '#2b6f8f');
  ground.addColorStop(1, '#1d3c5c');
  on.fillStyle = ground;
  on.fillRect(0, 0, CARD_W, CARD_H);
  on.fillStyle = '#9ad0c2';
  on.fillRect(7, 11, 49, 34);
  on.fillStyle = '#e58a5a';
  on.beginPath();
  on.arc(CARD_W / 2, 30, 11, 0, 2 * Math.PI);
  on.fill();
  on.fillStyle = '#e8eef2';
  on.font = 'bold 4px sans-serif';
  on.fillText('Left 3 mm, right 2 mm', 8, 54);
  for (let line = 0; line < 6; line++) on.fillRect(8, 59 + 4 * line, 46 - 5 * (line % 3), 1.2);
}

function drawBack(on: OffscreenCanvasRenderingContext2D) {
  const colourAt = paintBack(CENTERING_BACK_HASHES[0]!);
  const CELL = 1 / 64;
  for (let x = 0; x < 1; x += CELL) {
    for (let y = 0; y < 1; y += CELL) {
      on.fillStyle = `rgb(${colourAt(x, y).join()})`;
      on.fillRect(x * CARD_W, y * CARD_H, CELL * CARD_W + 0.1, CELL * CARD_H + 0.1);
    }
  }
}
