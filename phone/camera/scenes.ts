/**
 * Paints the scene before a camera, such as a held card, on whatever canvas there is: the drawn phone's, or a test's.
 */

/** What both canvases support. */
type Painter = Pick<
  CanvasRenderingContext2D,
  | 'save'
  | 'restore'
  | 'translate'
  | 'rotate'
  | 'scale'
  | 'transform'
  | 'fillRect'
  | 'beginPath'
  | 'roundRect'
  | 'ellipse'
  | 'fill'
  | 'clip'
  | 'createLinearGradient'
  | 'createRadialGradient'
> & {
  fillStyle: unknown;
  globalAlpha: number;
  shadowColor: string;
  shadowBlur: number;
  drawImage(image: never, x: number, y: number, width: number, height: number): void;
};

export interface HeldCard {
  picture: unknown;
  /** The card's middle and width, relative to the picture's width. */
  x: number;
  y: number;
  width: number;
  /** In degrees; 180 is upside down. */
  turn?: number;
  /** How far the card is tilted sideways, as the slant of its long edges. */
  lean?: number;
  /** Whether a thumb covers its lower edge. */
  isHeld?: boolean;
  /** Whether it is in a binder's pocket. */
  isSleeved?: boolean;
}

export interface Scene {
  cards: readonly HeldCard[];
  /** The brightness, from 0 (dark) to 1. */
  light?: number;
  /** A lamp's reflection, in the picture's widths. */
  glare?: { x: number; y: number; radius: number };
  /** How many rectangles and rings lie on the table. */
  clutter?: number;
  /** The seed for the clutter: another number gives another arrangement. */
  seed?: number;
}

const SHAPE = 88 / 63;

export function paintScene(on: Painter, width: number, height: number, scene: Scene): void {
  const { cards, light = 1, glare, clutter = 0, seed = 1 } = scene;
  on.save();
  on.scale(width, width);
  const tall = height / width;
  paintTable(on, tall);
  if (clutter > 0) paintClutter(on, tall, clutter, seed);
  for (const card of cards) paintCard(on, card);
  if (glare) paintGlare(on, glare);
  on.fillStyle = '#060810';
  on.globalAlpha = 1 - light;
  on.fillRect(0, 0, 1, tall);
  on.restore();
}

function paintTable(on: Painter, tall: number) {
  const wood = on.createLinearGradient(0, 0, 1, tall);
  wood.addColorStop(0, '#8a6a4c');
  wood.addColorStop(1, '#6b4f38');
  on.fillStyle = wood;
  on.fillRect(0, 0, 1, tall);
  on.fillStyle = '#5a4230';
  on.globalAlpha = 0.25;
  for (let y = 0.07; y < tall; y += 0.113) on.fillRect(0, y, 1, 0.003);
  on.globalAlpha = 1;
}

function paintClutter(on: Painter, tall: number, count: number, seed: number) {
  const next = dice(seed);
  for (let thing = 0; thing < count; thing++) {
    on.save();
    on.translate(next(), next() * tall);
    on.rotate(next() * 6.3);
    on.fillStyle = `hsl(${next() * 360} ${next() * 70}% ${20 + next() * 60}%)`;
    on.beginPath();
    const [w, h] = [0.03 + next() * 0.4, 0.03 + next() * 0.3];
    if (next() < 0.6) on.roundRect(-w / 2, -h / 2, w, h, next() * 0.02);
    else on.ellipse(0, 0, w / 3, h / 3, 0, 0, 6.3);
    on.fill();
    on.restore();
  }
}

function paintCard(on: Painter, { picture, x, y, width, turn = 0, lean = 0, isHeld, isSleeved }: HeldCard) {
  const tall = width * SHAPE;
  on.save();
  on.translate(x, y);
  on.rotate((turn * Math.PI) / 180);
  on.transform(1, 0, lean, 1, 0, 0);
  if (isSleeved) {
    on.fillStyle = '#20242c';
    on.fillRect(-width * 0.55, -tall * 0.54, width * 1.1, tall * 1.08);
  }
  on.shadowColor = 'rgba(0, 0, 0, 0.5)';
  on.shadowBlur = 18;
  on.fillStyle = '#222';
  on.beginPath();
  on.roundRect(-width / 2, -tall / 2, width, tall, width * 0.045);
  on.fill();
  on.shadowBlur = 0;
  on.clip();
  on.drawImage(picture as never, -width / 2, -tall / 2, width, tall);
  on.restore();
  if (isHeld) paintThumb(on, x + width * 0.3, y + tall * 0.53, width * 0.2);
}

function paintThumb(on: Painter, x: number, y: number, size: number) {
  on.save();
  on.translate(x, y);
  on.rotate(-0.5);
  on.fillStyle = '#d9a184';
  on.beginPath();
  on.ellipse(0, size * 0.9, size * 0.55, size * 1.5, 0, 0, 6.3);
  on.fill();
  on.fillStyle = '#f0c9b4';
  on.beginPath();
  on.ellipse(0, -size * 0.12, size * 0.3, size * 0.36, 0, 0, 6.3);
  on.fill();
  on.restore();
}

function paintGlare(on: Painter, { x, y, radius }: { x: number; y: number; radius: number }) {
  const lamp = on.createRadialGradient(x, y, 0, x, y, radius);
  lamp.addColorStop(0, 'rgba(255, 255, 255, 0.95)');
  lamp.addColorStop(1, 'rgba(255, 255, 255, 0)');
  on.fillStyle = lamp;
  on.beginPath();
  on.ellipse(x, y, radius, radius, 0, 0, 6.3);
  on.fill();
}

/** A seeded random generator, so that a scene looks the same every time. */
function dice(seed: number): () => number {
  let state = seed * 2654435761;
  return () => {
    state = Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9;
    return ((state ^ (state >>> 13)) >>> 0) / 2 ** 32;
  };
}

/** Nine cards in a binder page, slightly rotated. They all fit the preview of a tall phone. */
export function binderPage(pictures: readonly unknown[], turn = 1): HeldCard[] {
  const angle = (turn * Math.PI) / 180;
  return pictures.slice(0, 9).map((picture, at) => {
    const [across, down] = [((at % 3) - 1) * 0.26, (Math.floor(at / 3) - 1) * 0.354];
    return {
      picture,
      x: 0.5 + across * Math.cos(angle) - down * Math.sin(angle),
      y: 0.85 + across * Math.sin(angle) + down * Math.cos(angle),
      width: 0.226,
      turn,
      isSleeved: true,
    };
  });
}
