/**
 * The made-up catalogue's pictures. Nothing of them is stored: each is drawn when it is asked for, and the
 * same face gives the same picture every time.
 */
import { hashField, type PictureHash } from '@formats/pictureHash';
import { CARD_HEIGHT, encodePicture, newCanvas } from './canvas';
import { CanvasBrush } from './canvasBrush';
import { drawFrame, lookOf } from './frame';
import { gild, layFoil, tint } from './frame/finish';
import type { CardFace, SealedFace, SetFace } from './faces';
import { FieldBrush } from './fieldBrush';
import { drawIllustration } from './illustration';
import { paintSealed } from './sealed';
import { paintLogo, paintSymbol } from './setMarks';

export type { CardFace, SealedFace, SetFace } from './faces';

const CARD_WIDTH = 488;

/** Draws a card as WebP. */
export async function drawCard(face: CardFace): Promise<Uint8Array> {
  const canvas = await newCanvas(CARD_WIDTH, Math.round(CARD_WIDTH * CARD_HEIGHT));
  const context = canvas.getContext('2d');
  context.scale(CARD_WIDTH, CARD_WIDTH);
  const { finish } = lookOf(face);
  drawIllustration(new CanvasBrush(context), face, () => layFoil(context, finish, face.illustration));
  if (finish === 'gold') gild(context);
  tint(context, face.illustration, face.variation);
  drawFrame(context, face);
  return encodePicture(canvas, 82);
}

/** The hash that the card's picture has, without drawing it. */
export function hashCard(face: CardFace): PictureHash {
  const brush = new FieldBrush();
  drawIllustration(brush, face);
  return hashField(brush.field);
}

const PORTRAIT = 192;
/** The part of a drawing that a portrait shows, around its subject. */
const NEAR = { x: 0.1, y: 0.02, size: 0.8 };

/** Draws a creature's head and shoulders, as a square WebP for profiles. */
export async function drawPortrait(face: CardFace): Promise<Uint8Array> {
  const canvas = await newCanvas(PORTRAIT, PORTRAIT);
  const context = canvas.getContext('2d');
  context.scale(PORTRAIT / NEAR.size, PORTRAIT / NEAR.size);
  context.translate(-NEAR.x, -NEAR.y);
  drawIllustration(new CanvasBrush(context), face);
  return encodePicture(canvas, 80);
}

/** Draws a sealed product as WebP with a transparent background. */
export async function drawSealed(face: SealedFace): Promise<Uint8Array> {
  const canvas = await newCanvas(480, 480);
  paintSealed(canvas.getContext('2d'), face);
  return encodePicture(canvas, 85);
}

/** Draws a set's logo, as on its packs, with a transparent background. */
export async function drawSetLogo(set: SetFace & { series: string }): Promise<Uint8Array> {
  const canvas = await newCanvas(480, 200);
  paintLogo(canvas.getContext('2d'), set);
  return encodePicture(canvas, 90);
}

/** Draws the small symbol on a set's cards, with a transparent background. */
export async function drawSetSymbol(set: SetFace): Promise<Uint8Array> {
  const canvas = await newCanvas(96, 96);
  const context = canvas.getContext('2d');
  context.scale(96, 96);
  paintSymbol(context, set.symbol);
  return encodePicture(canvas, 95);
}
