/** Draws what a camera sees: a card with borders of known widths on a table, tilted, unevenly lit and grainy. */
import { CARD_H, CARD_W, type Side } from '../card';
import { fromRectangle, invert, project, type Point, type Quad } from '../../plane';
import type { Picture } from '../strip';

type Colour = readonly [red: number, green: number, blue: number];

export interface Scene {
  readonly width?: number;
  readonly height?: number;
  /** In millimetres. */
  readonly borders: Readonly<Record<Side, number>>;
  readonly border?: Colour;
  readonly table?: Colour;
  /** Degrees by which the card is tipped sideways, tipped forward, and turned. */
  readonly tilt?: readonly [number, number, number];
  /** Pixels a millimetre in the card's middle. */
  readonly scale?: number;
  readonly middle?: Point;
  /** How much darker the far corner of the picture is than the near one, as a part. */
  readonly shade?: number;
  /** Standard deviation of the grain, in grey levels. */
  readonly grain?: number;
  /** Pixels on either side that a pixel is blurred by. */
  readonly blur?: number;
  readonly seed?: number;
  /** Leaves the table empty. */
  readonly isEmpty?: boolean;
  /** Adds a sleeve that is this many millimetres wider on every side. */
  readonly sleeve?: number;
  /** Draws the card's inside instead of made-up art: x and y run from 0 to 1 over the whole card. */
  readonly paint?: (x: number, y: number) => Colour;
}

const CORNER = 3;
/** The focal length relative to the picture's longer side. */
const FOCAL = 0.85;

export const YELLOW: Colour = [246, 208, 62];
export const SILVER: Colour = [196, 200, 206];
export const DARK_TABLE: Colour = [42, 40, 44];
export const LIGHT_TABLE: Colour = [226, 222, 214];

/** Numbers from 0 to 1 that are the same for the same seed. */
export function dice(seed: number): () => number {
  let state = (seed + 1) * 0x9e3779b9;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Where the card's corners are seen. */
export function cornersOf({
  width = 1080,
  height = 1920,
  tilt = [0, 0, 0],
  scale = 11,
  middle,
}: Scene): Quad {
  const focal = FOCAL * Math.max(width, height);
  const distance = focal / scale;
  const [across, along, turn] = tilt.map((degrees) => (degrees * Math.PI) / 180) as [number, number, number];
  const [cx, cy] = middle ?? [width / 2, height / 2];
  const corner = (x: number, y: number): Point => {
    const [u, v] = [x * Math.cos(turn) - y * Math.sin(turn), x * Math.sin(turn) + y * Math.cos(turn)];
    const depth = distance + u * Math.sin(across) * Math.cos(along) + v * Math.sin(along);
    const shift = [((cx - width / 2) * distance) / focal, ((cy - height / 2) * distance) / focal] as const;
    return [
      width / 2 + (focal * (u * Math.cos(across) + shift[0])) / depth,
      height / 2 +
        (focal * (v * Math.cos(along) - u * Math.sin(across) * Math.sin(along) + shift[1])) / depth,
    ];
  };
  const [w, h] = [CARD_W / 2, CARD_H / 2];
  return [corner(-w, -h), corner(w, -h), corner(w, h), corner(-w, h)];
}

export function drawScene(scene: Scene): Picture & { readonly data: Uint8ClampedArray<ArrayBuffer> } {
  const { width = 1080, height = 1920, table = DARK_TABLE, shade = 0.15, grain = 2, blur = 1 } = scene;
  const random = dice(scene.seed ?? 1);
  const colourAt = card(scene, random);
  const toCard = invert(fromRectangle(CARD_W, CARD_H, cornersOf(scene)));
  const streak = random() * 3;
  const light = new Float32Array(width * height * 3);
  for (let y = 0, at = 0; y < height; y++) {
    for (let x = 0; x < width; x++, at += 3) {
      for (let part = 0; part < 4; part++) {
        const [px, py] = [x + (part & 1) / 2 + 0.25, y + (part >> 1) / 2 + 0.25];
        const [u, v] = project(toCard, px, py);
        const colour = scene.isEmpty ? undefined : colourAt(u, v);
        const wood = colour ? 0 : 5 * Math.sin(px / 37 + streak * Math.sin(py / 211)) + 3 * Math.sin(px / 7);
        for (let channel = 0; channel < 3; channel++) {
          light[at + channel]! += ((colour ?? table)[channel]! + wood) / 4;
        }
      }
    }
  }
  const soft = blurred(light, width, height, blur);
  const data = new Uint8ClampedArray(width * height * 4);
  for (let pixel = 0; pixel < width * height; pixel++) {
    const dark = 1 - (shade * ((pixel % width) / width + pixel / width / height)) / 2;
    for (let channel = 0; channel < 3; channel++) {
      const noise = (random() + random() + random() - 1.5) * 2 * grain;
      data[pixel * 4 + channel] = soft[pixel * 3 + channel]! * dark + noise;
    }
    data[pixel * 4 + 3] = 255;
  }
  return { data, width, height };
}

/** The card's colour at a point in millimetres; nothing beside it. */
function card({ borders, border = YELLOW, sleeve = 0, paint }: Scene, random: () => number) {
  const art = paint ?? madeUpArt(random);
  return (x: number, y: number): Colour | undefined => {
    const fromCorner = [Math.max(CORNER - x, x - CARD_W + CORNER), Math.max(CORNER - y, y - CARD_H + CORNER)];
    const isCut =
      fromCorner[0]! > 0 && fromCorner[1]! > 0 && Math.hypot(fromCorner[0]!, fromCorner[1]!) > CORNER;
    if (x < 0 || y < 0 || x > CARD_W || y > CARD_H || isCut) {
      const isEdge = sleeve > 0 && Math.abs(Math.max(-x, x - CARD_W, -y, y - CARD_H) - sleeve) < 0.25;
      return isEdge ? [150, 152, 156] : undefined;
    }
    const inside =
      x > borders.left && x < CARD_W - borders.right && y > borders.top && y < CARD_H - borders.bottom;
    return inside ? art(x / CARD_W, y / CARD_H) : border;
  };
}

/** A picture over a text box, with soft and hard shapes. */
function madeUpArt(random: () => number) {
  const hue = () => [random() * 200 + 20, random() * 200 + 20, random() * 200 + 20] as const;
  const [sky, ground, box] = [hue(), hue(), hue()];
  const blobs = Array.from({ length: 12 }, () => ({
    x: random(),
    y: random() * 0.55,
    size: 0.04 + random() * 0.15,
    colour: hue(),
  }));
  const lines = Array.from({ length: 9 }, () => 0.3 + random() * 0.5);
  return (x: number, y: number): Colour => {
    if (y > 0.55) {
      const line = Math.floor((y - 0.58) / 0.04);
      const isText =
        (y - 0.58) % 0.04 < 0.018 && x > 0.12 && x < 0.12 + (lines[line] ?? 0) && (x * 90) % 1 < 0.7;
      return isText ? [30, 30, 30] : box;
    }
    const blob = blobs.find((one) => Math.hypot(x - one.x, (y - one.y) * 1.4) < one.size);
    return blob?.colour ?? (y < 0.3 ? sky : ground);
  };
}

function blurred(light: Float32Array, width: number, height: number, radius: number): Float32Array {
  if (radius <= 0) return light;
  const reach = Math.ceil(radius);
  const weights = Array.from({ length: 2 * reach + 1 }, (_, at) => Math.exp(-(((at - reach) / radius) ** 2)));
  const whole = weights.reduce((sum, weight) => sum + weight, 0);
  const pass = (from: Float32Array, step: number, place: (pixel: number) => number, length: number) => {
    const to = new Float32Array(from.length);
    for (let pixel = 0; pixel < width * height; pixel++) {
      const here = place(pixel);
      for (let at = -reach; at <= reach; at++) {
        const near = pixel + (Math.min(Math.max(here + at, 0), length - 1) - here) * step;
        const weight = weights[at + reach]! / whole;
        for (let channel = 0; channel < 3; channel++) {
          to[pixel * 3 + channel]! += from[near * 3 + channel]! * weight;
        }
      }
    }
    return to;
  };
  const across = pass(light, 1, (pixel) => pixel % width, width);
  return pass(across, width, (pixel) => Math.floor(pixel / width), height);
}
