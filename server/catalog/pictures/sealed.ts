/**
 * Sealed products: packs, boxes and tins, 480 wide and high. All are printed with a scene of their set's own
 * and its logo; what they are shows in their shape.
 */
import { angular, box, fitted, round, type Outline } from './brush';
import type { Context } from './canvas';
import { CanvasBrush, trace } from './canvasBrush';
import { css, mix, tone, WHITE, type Colour } from './colour';
import { Dice } from '../dice';
import type { CardFace, SealedFace } from './faces';
import { drawIllustration } from './illustration';
import { paintLogo } from './setMarks';
import { write } from './text';

interface Print {
  face: SealedFace;
  /** The scene on the front. */
  scene: CardFace;
  /**
   * Colours the veil behind the logo and the sides and lid of boxes, and is darkened for the band
   * under the name.
   */
  main: Colour;
  trim: Colour;
}

const DARK: Colour = [28, 22, 46];
/**
 * The scene's type is picked from this list by dice seeded with the product's id, so reordering or
 * extending it can change the pictures of existing products.
 */
const TYPES = [
  'grass',
  'fire',
  'water',
  'lightning',
  'psychic',
  'fighting',
  'darkness',
  'metal',
  'fairy',
  'dragon',
  'colorless',
];

/**
 * The dice are seeded with the product's id, so a product keeps its look from one painting to the
 * next. The roll in the name comes before the pick of the type; swapping those two properties
 * would change both.
 */
export function paintSealed(context: Context, face: SealedFace): void {
  const dice = new Dice(face.id, 61);
  // Steps of 137.5 degrees keep neighbouring symbols far apart in hue: 1 gives 137.5, 2 gives 275,
  // and 3 gives 412.5, which is 52.5 once round the circle.
  const hue = face.set.symbol * 137.5;
  const print: Print = {
    face,
    scene: {
      illustration: face.id,
      variation: 0,
      name: `${face.set.name} ${dice.below(3)}`,
      kind: 'pokemon',
      types: [dice.pick(TYPES)],
      set: face.set,
    },
    main: tone(0.5, 0.15, hue),
    trim: tone(0.8, 0.13, hue + 60),
  };
  // A kind without an entry in the table is drawn as a carton.
  (SHAPES[face.kind] ?? drawCarton)(context, print);
}

/** Paints the scene within an outline, as large as `area`, with the logo at its top and the product's name at its foot. */
function drawFront(
  context: Context,
  print: Print,
  outline: Outline,
  area: [x: number, y: number, width: number, height: number],
): void {
  const [x, y, width, height] = area;
  // This save holds the clip until the last restore, so the scene, veil, logo and name band are
  // all cut to the outline. The inner pairs undo the scaling of the scene and the logo, because
  // the later steps measure in the caller's units.
  context.save();
  context.beginPath();
  trace(context, outline);
  context.clip();
  context.save();
  context.translate(x, y);
  // The unit scene is scaled to cover the area and centred sideways, with its height 0.46 placed
  // at 0.62 of the front. For a pack's front of 238 by about 380 the scale is 400, and the scene
  // starts about 52 below the top, where the space is left to whatever it paints above its own
  // zero.
  const scale = Math.max(width, height / 0.95);
  context.translate((width - scale) / 2, height * 0.62 - scale * 0.46);
  context.scale(scale, scale);
  drawIllustration(new CanvasBrush(context), print.scene);
  context.restore();

  // The set's colour fades out over the top 40 percent, so the logo stands on an even ground and
  // not on the scene.
  const veil = context.createLinearGradient(0, y, 0, y + height * 0.4);
  veil.addColorStop(0, css(print.main, 0.95));
  veil.addColorStop(1, css(print.main, 0));
  context.fillStyle = veil;
  context.fillRect(x, y, width, height * 0.4);
  context.save();
  // The logo is laid out 480 wide, hence the division and the 240 for its middle. The height sets
  // the limit on low fronts: a mini tin's area of 294 by 194 gives about 204 and not 270.
  const logo = Math.min(width * 0.92, height * 1.05) / 480;
  context.translate(x + width / 2 - 240 * logo, y + height * 0.03);
  context.scale(logo, logo);
  paintLogo(context, { ...print.face.set, series: print.face.set.code });
  context.restore();

  // A tenth of the height, but at least 20 so that the name stays legible on low fronts such as
  // the mini tin's, where a tenth would be 19.4.
  const band = Math.max(20, height * 0.1);
  context.fillStyle = css(mix(print.main, DARK, 0.45), 0.94);
  context.fillRect(x, y + height - band, width, band);
  context.fillStyle = css(print.trim);
  context.fillRect(x, y + height - band - 3, width, 3);
  context.fillStyle = css(WHITE);
  write(context, print.face.name, x + width / 2, y + height - band * 0.32, {
    size: band * 0.56,
    weight: 800,
    align: 'center',
    width: width * 0.9,
  });
  context.restore();
}

function fill(context: Context, outline: Outline, style: string | CanvasGradient): void {
  context.beginPath();
  trace(context, outline);
  context.fillStyle = style;
  context.fill();
}

/** A band of light across something that shines. */
function shine(context: Context, outline: Outline, from: number, to: number, strength: number): void {
  // The light runs from one x to the other while dropping 60, so its bands lean slightly. The
  // listed alphas are multiplied by the strength: at a pack's 0.34 the brightest band reaches
  // about 0.31.
  const light = context.createLinearGradient(from, 0, to, 60);
  for (const [stop, alpha] of [
    [0, 0.25],
    [0.12, 0.9],
    [0.2, 0.1],
    [0.5, 0],
    [0.72, 0.5],
    [0.8, 0],
    [1, 0.2],
  ]) {
    light.addColorStop(stop!, css(WHITE, alpha! * strength));
  }
  fill(context, outline, light);
}

function drawPack(context: Context, print: Print, x = 125, y = 20, width = 230): void {
  const height = width * 1.9;
  // The sides swell by 0.012 of the width, about 2.8 at 230. The front's area below is therefore 4
  // wider on both sides, or the scene would leave bare strips at the bulges.
  const pouch = fitted(round('0,0! 1,0! .976,.3 1.012,.6 1,1! 0,1! -.012,.6 .024,.3'), x, y, width, height);
  const seam = height * 0.065;
  drawFront(context, print, pouch, [x - 4, y + seam, width + 8, height - 2 * seam]);
  // The seams go over the pouch at top and bottom, where the front leaves room for them, and the
  // thin dark strips every 7 units look like crimped foil.
  for (const top of [y, y + height - seam]) {
    fill(context, box(x, top, width, seam), css(mix(print.trim, WHITE, 0.3)));
    context.fillStyle = css(DARK, 0.22);
    for (let crimp = 2; crimp < width; crimp += 7) context.fillRect(x + crimp, top, 2.5, seam);
  }
  shine(context, pouch, x, x + width, 0.34);
}

/** A box seen from its front and right, with a lid's edge on top. */
function drawBox(context: Context, print: Print, width: number, height: number, depth: number): void {
  // Front, side and lid are centred together. At 300 by 340 and depth 150 the side adds 105 and
  // the lid 67.5, so y is 103.75 and the margin is 36.25 both above the lid and below the front.
  const x = (480 - width - depth * 0.7) / 2;
  const y = (480 - height + depth * 0.45) / 2;
  const [right, bottom, back, up] = [x + width, y + height, depth * 0.7, depth * 0.45];
  const side = context.createLinearGradient(right, 0, right + back, 0);
  side.addColorStop(0, css(mix(print.main, DARK, 0.25)));
  side.addColorStop(1, css(mix(print.main, DARK, 0.6)));
  fill(context, angular([right, y, right + back, y - up, right + back, bottom - up, right, bottom]), side);
  fill(
    context,
    angular([x, y, x + back, y - up, right + back, y - up, right, y]),
    css(mix(print.main, WHITE, 0.35)),
  );
  drawFront(context, print, box(x, y, width, height), [x, y, width, height]);
  context.lineWidth = 2;
  context.strokeStyle = css(WHITE, 0.6);
  // Moved in by half the line's thickness, the stroke stays wholly within the front's edge.
  context.strokeRect(x + 1, y + 1, width - 2, height - 2);
  shine(context, box(x, y, width, height), x, right, 0.16);
}

function drawTin(context: Context, print: Print, width: number, height: number): void {
  const [x, y] = [(480 - width) / 2, (480 - height) / 2];
  const frame = round('0,.1 .02,.02 .1,0 .9,0 .98,.02 1,.1 1,.9 .98,.98 .9,1 .1,1 .02,.98 0,.9');
  // The same frame is fitted again with a margin on all sides. Inset 0 gives the metal body and 13
  // the printed front, so what remains visible between them is the rim.
  const shape = (inset: number) => fitted(frame, x + inset, y + inset, width - 2 * inset, height - 2 * inset);
  const metal = context.createLinearGradient(x, y, x + width, y + height);
  for (let stop = 0; stop <= 6; stop++)
    metal.addColorStop(stop / 6, css(stop % 2 ? tone(0.94, 0.01, 250) : tone(0.62, 0.02, 260)));
  fill(context, shape(0), metal);
  drawFront(context, print, shape(13), [x + 13, y + 13, width - 26, height - 26]);
  shine(context, shape(13), x, x + width, 0.4);
}

function drawBlister(context: Context, print: Print): void {
  const board = round('82,10! 398,10! 398,470! 82,470!');
  drawFront(context, print, board, [82, 10, 316, 460]);
  context.save();
  // Cuts the hole for hanging: this mode erases what is already painted, so the colour given does
  // not matter, just its full opacity. The restore has to come before the pack, or that would
  // erase too.
  context.globalCompositeOperation = 'destination-out';
  fill(context, round('212,20 268,20 268,36 212,36'), '#000');
  context.restore();
  // The pack gets another illustration value than the board, so its scene is not simply the
  // board's again. At a width of 128 it is about 243 high and fits inside the bubble, which ends
  // at 430.
  drawPack(
    context,
    { ...print, scene: { ...print.scene, illustration: print.scene.illustration + 1 } },
    170,
    168,
    128,
  );
  const bubble = round('146,152 334,152 334,430 146,430');
  fill(context, bubble, css(WHITE, 0.13));
  shine(context, bubble, 146, 334, 0.45);
}

/** A display of packs: an open box with the packs' heads looking out. */
function drawDisplay(context: Context, print: Print): void {
  // The third pack is painted last and stands in front of the other two. The box then covers their
  // lower parts: its top edge is at 206, while the packs reach down to 288 and 306.
  for (const [x, y] of [
    [92, 26],
    [226, 26],
    [158, 44],
  ] as const)
    drawPack(context, print, x, y, 138);
  context.save();
  context.translate(0, 84);
  // With a depth of 0 the side and the lid shrink to nothing, which leaves just the front.
  drawBox(context, print, 350, 236, 0);
  context.restore();
}

/** A carton for whole boxes, plain but for tape and print. */
function drawCarton(context: Context, print: Print): void {
  const card = tone(0.74, 0.07, 68);
  fill(context, angular('50,150 130,80 450,80 370,150'), css(mix(card, WHITE, 0.25)));
  fill(context, angular('370,150 450,80 450,340 370,420'), css(mix(card, DARK, 0.3)));
  fill(context, box(50, 150, 320, 270), css(card));
  // The tape crosses the lid and hangs 62 down the front. Both pieces span 186 to 226 at the front
  // edge and must keep doing so to join.
  fill(context, angular('186,150 266,80 304,80 226,150'), css(print.trim, 0.8));
  fill(context, box(186, 150, 40, 62), css(print.trim, 0.8));
  context.save();
  context.translate(72, 222);
  // At this scale the 480 wide logo takes 276, from 72 to 348, centred on the front's middle at
  // 210, as is the name.
  context.scale(0.575, 0.575);
  paintLogo(context, { ...print.face.set, series: print.face.set.code });
  context.restore();
  context.fillStyle = css(DARK);
  write(context, print.face.name, 210, 386, { size: 24, weight: 800, align: 'center', width: 290 });
}

/**
 * Maps a face's kind to its drawing. For a box, the width plus 0.7 of the depth and the height
 * plus 0.45 of it must stay under 480, or it runs off the picture; the premium collection comes to
 * 455 by 402.5.
 */
const SHAPES: Record<string, (context: Context, print: Print) => void> = {
  booster_pack: (context, print) => drawPack(context, print),
  booster_box: drawDisplay,
  booster_bundle: (context, print) => drawBox(context, print, 230, 300, 110),
  elite_trainer_box: (context, print) => drawBox(context, print, 300, 340, 150),
  blister: drawBlister,
  tin: (context, print) => drawTin(context, print, 320, 430),
  mini_tin: (context, print) => drawTin(context, print, 320, 220),
  premium_collection: (context, print) => drawBox(context, print, 420, 380, 50),
  collection_box: (context, print) => drawBox(context, print, 340, 420, 60),
  build_and_battle: (context, print) => drawBox(context, print, 290, 250, 120),
  deck: (context, print) => drawBox(context, print, 220, 320, 70),
};
