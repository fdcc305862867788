/** Draws the frame and text on top of a card's drawing. */
import { CARD_HEIGHT, type Context } from '../canvas';
import { css, mix, tone, WHITE, type Colour } from '../colour';
import { speciesOf } from '../creatures/looks';
import { Dice, seedOf } from '../../dice';
import { elementColour, elementOf, elementOfCard, type Element } from '../elements';
import type { CardFace } from '../faces';
import { paintSymbol } from '../setMarks';
import { paragraph, write } from '../text';
import { drawBadge, drawMark } from './badge';
import { eraOf, WINDOW, type Era } from './eras';
import { rarityLook, type RarityLook } from './rarity';
import { kinOf, noteOf, rulesOf, skillsOf, type Attack, type Gift } from './words';

/**
 * Shades drawings that fill the card, and serves as dark lettering on light labels.
 */
const NIGHT = tone(0.2, 0.04, 285);
const GOLD = tone(0.84, 0.13, 88);
/**
 * Text margins; like the other measures here they count in card widths, with the card 1 wide and
 * CARD_HEIGHT high.
 */
const LEFT = 0.075;
const RIGHT = 1 - LEFT;
const WIDTH = RIGHT - LEFT;
/**
 * The types that `drawOdds` picks from.
 */
const OTHERS = ['grass', 'fire', 'water', 'lightning', 'psychic', 'fighting', 'darkness', 'metal', 'fairy'];

/**
 * `edge` is missing in the window layout, where text stands on a plain panel and needs no outline.
 */
interface Inks {
  ink: Colour;
  /** The colour of labels and lines. */
  trim: Colour;
  /** The outline colour of text that is written on the drawing. */
  edge?: string;
}

/**
 * Energies take the poster layout whatever their rarity, but keep its finish and gems.
 */
export function lookOf({ kind, rarity }: CardFace): RarityLook {
  const look = rarityLook(rarity);
  return kind === 'energy' ? { ...look, layout: 'poster' } : look;
}

/**
 * Expects the drawing to be on the context already. Panels or veils go first because head, text
 * and foot are written on them. The layout also settles the inks: the era's colours on panels,
 * white with a dark edge on the drawing.
 */
export function drawFrame(context: Context, face: CardFace): void {
  const look = lookOf(face);
  const element = elementOfCard(face);
  const era = eraOf(face.set.id, element);
  if (look.layout === 'window') drawPanels(context, era, element);
  else drawVeils(context, look, element);
  const inks: Inks =
    look.layout === 'window'
      ? { ink: era.text, trim: era.trim }
      : { ink: WHITE, trim: mix(elementColour(element), WHITE, 0.55), edge: css(NIGHT, 0.7) };

  drawHead(context, face, element, inks);
  drawText(context, face, element, look.layout, inks);
  drawFoot(context, face, look, inks.ink);
}

/** A border and panels with a window in them. */
function drawPanels(context: Context, era: Era, element: Element): void {
  const border = context.createLinearGradient(0, 0, 1, CARD_HEIGHT);
  border.addColorStop(0, css(era.border));
  border.addColorStop(0.5, css(mix(era.border, WHITE, 0.25)));
  border.addColorStop(1, css(era.borderTo));
  // The border covers the whole card around the window; the panel then covers all but its outer
  // 0.034, which stays visible as the rim.
  fillAround(context, era, border, () => context.rect(0, 0, 1, CARD_HEIGHT));
  const panel = context.createLinearGradient(0, 0, 0, CARD_HEIGHT);
  panel.addColorStop(0, css(era.panel));
  panel.addColorStop(1, css(era.panelTo));
  fillAround(context, era, panel, () => context.roundRect(0.034, 0.034, 0.932, CARD_HEIGHT - 0.068, 0.03));

  // A faint mark of the element behind the text. The opacity must go back to 1, or the window's
  // lines and all text after them would be just as faint.
  context.globalAlpha = 0.13;
  drawMark(context, element.token, 0.5, 0.99, 0.46, mix(elementColour(element), era.trim, 0.3));
  context.globalAlpha = 1;

  context.beginPath();
  era.window(context);
  // Both strokes follow the same path: the light one of 0.0045 lies on the dark one of 0.012,
  // leaving 0.00375 of dark on either side.
  context.lineWidth = 0.012;
  context.strokeStyle = css(mix(era.borderTo, NIGHT, 0.15));
  context.stroke();
  context.lineWidth = 0.0045;
  context.strokeStyle = css(mix(era.border, WHITE, 0.6));
  context.stroke();
}

/**
 * The window lies inside the outline, so the even-odd rule leaves it as a hole through which the
 * drawing shows. An outline that did not enclose the window would fill part of it instead.
 */
function fillAround(context: Context, era: Era, style: CanvasGradient, outline: () => void): void {
  context.beginPath();
  outline();
  era.window(context);
  context.fillStyle = style;
  context.fill('evenodd');
}

/** Shade under the text of drawings that fill the card, and a thin shining edge. */
function drawVeils(context: Context, look: RarityLook, element: Element): void {
  const shade = mix(NIGHT, elementColour(element), 0.16);
  const top = context.createLinearGradient(0, 0, 0, 0.17);
  top.addColorStop(0, css(shade, 0.72));
  top.addColorStop(1, css(shade, 0));
  context.fillStyle = top;
  context.fillRect(0, 0, 1, 0.17);
  // The shade starts above the text and is full 0.2 further down, staying so to the card's end.
  // Where text begins it has reached 0.63 in the full layout (0.95) and about 0.46 on posters
  // (1.13).
  const from = look.layout === 'full' ? 0.77 : 1.0;
  const bottom = context.createLinearGradient(0, from, 0, from + 0.2);
  bottom.addColorStop(0, css(shade, 0));
  bottom.addColorStop(1, css(shade, 0.7));
  context.fillStyle = bottom;
  context.fillRect(0, from, 1, CARD_HEIGHT - from);

  const edge = context.createLinearGradient(0, 0, 1, CARD_HEIGHT);
  for (let stop = 0; stop <= 8; stop++) {
    const colour =
      look.finish === 'rainbow'
        ? tone(0.85, 0.12, stop * 60)
        : look.finish === 'holo'
          ? tone(0.9, 0.02, 250)
          : GOLD;
    // Odd stops lean to white and even ones slightly to dark, so the edge seems to catch light in
    // four places.
    edge.addColorStop(stop / 8, css(mix(colour, stop % 2 ? WHITE : NIGHT, stop % 2 ? 0.55 : 0.12)));
  }
  context.beginPath();
  context.roundRect(0.013, 0.013, 0.974, CARD_HEIGHT - 0.026, 0.03);
  context.lineWidth = 0.02;
  context.strokeStyle = edge;
  context.stroke();
}

function drawHead(context: Context, face: CardFace, element: Element, { ink, trim, edge }: Inks): void {
  const label = face.stage ?? { pokemon: 'Basic', trainer: 'Trainer', energy: 'Energy' }[face.kind];
  context.fillStyle = css(trim);
  write(context, label.toUpperCase(), LEFT, 0.062, { size: 0.021, weight: 900, width: 0.4, edge });
  context.fillStyle = css(ink);
  // With hit points the name gets less width, which keeps it clear of the label and number at the
  // right.
  write(context, face.name, LEFT, 0.109, { size: 0.054, weight: 900, width: face.hp ? 0.58 : 0.74, edge });
  if (face.kind === 'trainer') return;
  drawBadge(context, element, 0.895, 0.083, 0.064);
  // Missing or zero hit points end the head here, after the badge.
  if (!face.hp) return;
  const points = String(face.hp);
  context.fillStyle = css(ink);
  write(context, points, 0.85, 0.106, { size: 0.055, weight: 900, align: 'right', edge });
  context.fillStyle = css(trim);
  // Moves left by 0.034 per digit to stay beside the number: it ends at 0.774 for 60 and at 0.74
  // for 120.
  write(context, 'HP', 0.842 - 0.034 * points.length, 0.106, {
    size: 0.024,
    weight: 900,
    align: 'right',
    edge,
  });
}

/** Where the text begins: the more room the drawing has, the less is left for it. */
const TEXT_TOP = { window: 0.785, full: 0.95, poster: 1.13 };

/**
 * `y` is a running baseline: each block draws at it and returns the one for the next. A single
 * stream of dice, seeded by the illustration, supplies all words and odds, so reprints read alike,
 * and moving a call can change the text after it.
 */
function drawText(
  context: Context,
  face: CardFace,
  element: Element,
  layout: RarityLook['layout'],
  inks: Inks,
): void {
  if (face.kind === 'energy') return;
  const dice = new Dice(face.illustration, 41);
  let y = TEXT_TOP[layout];
  if (face.kind === 'trainer') {
    context.fillStyle = css(inks.ink);
    for (const rule of rulesOf(dice, layout === 'poster' ? 1 : 2))
      y = paragraph(context, rule, LEFT, y, WIDTH, 0.036) + 0.03;
    return;
  }
  const { gift, attacks } = skillsOf(dice, element.token, face.hp ?? 60);
  // Posters leave little room below the drawing, so they drop the gift and show only the last
  // attack.
  if (gift && layout !== 'poster') y = drawGift(context, gift, y, inks);
  for (const attack of layout === 'poster' ? attacks.slice(-1) : attacks) {
    y = drawAttack(context, attack, element, y, inks);
  }
  // The rest stands at fixed heights and does not follow `y`, so it fits only where the window
  // layout reserves the space.
  if (layout !== 'window') return;
  drawKin(context, face, element, inks);
  drawOdds(context, element, dice, inks);
  context.fillStyle = css(inks.ink, 0.85);
  paragraph(context, noteOf(dice), LEFT, 1.245, WIDTH, 0.0255);
}

function drawGift(context: Context, gift: Gift, y: number, { ink, trim }: Inks): number {
  context.beginPath();
  context.roundRect(LEFT, y - 0.036, 0.105, 0.046, 0.023);
  context.fillStyle = css(trim);
  context.fill();
  // Light text comes with a pale trim, so the label's lettering turns dark there. The test relies
  // on light inks being the WHITE constant itself.
  context.fillStyle = css(ink === WHITE ? NIGHT : WHITE);
  write(context, 'Gift', LEFT + 0.0525, y - 0.0035, { size: 0.031, weight: 900, align: 'center' });
  context.fillStyle = css(ink);
  write(context, gift.name, LEFT + 0.125, y, { size: 0.045, weight: 800, width: 0.6 });
  return paragraph(context, gift.effect, LEFT, y + 0.045, WIDTH, 0.0295) + 0.045;
}

function drawAttack(context: Context, attack: Attack, element: Element, y: number, { ink }: Inks): number {
  for (let cost = 0; cost < attack.cost; cost++) {
    drawBadge(context, element, LEFT + 0.021 + cost * 0.046, y - 0.015, 0.042);
  }
  context.fillStyle = css(ink);
  // The name begins after the cost badges and its width shrinks to match, so it ends by 0.74 and
  // leaves the right side to the damage. With a cost of 2 it starts at 0.187 and may be 0.553
  // wide.
  const start = LEFT + 0.02 + attack.cost * 0.046;
  write(context, attack.name, start, y, { size: 0.045, weight: 800, width: 0.74 - start });
  write(context, String(attack.damage), RIGHT, y, { size: 0.052, weight: 900, align: 'right' });
  // Without an effect the next block starts 0.075 lower; otherwise it follows the end of the
  // paragraph.
  const next = attack.effect ? paragraph(context, attack.effect, LEFT, y + 0.043, WIDTH, 0.0295) : y + 0.03;
  return next + 0.045;
}

/** Draws the creature's weakness, its resistance and its retreat cost. */
function drawOdds(context: Context, element: Element, dice: Dice, { ink, trim }: Inks): void {
  // Two separate picks, so both can name the same type, or the card's own.
  const [fears, shrugs] = [dice.pick(OTHERS), dice.pick(OTHERS)].map((type) => elementOf(type)) as [
    Element,
    Element,
  ];
  const y = 1.18;
  context.fillStyle = css(trim, 0.16);
  context.beginPath();
  context.roundRect(LEFT - 0.012, y - 0.03, WIDTH + 0.024, 0.046, 0.014);
  context.fill();
  context.fillStyle = css(ink);
  const type = { size: 0.0255, weight: 800 } as const;
  write(context, 'Fears', LEFT + 0.01, y + 0.002, type);
  drawBadge(context, fears, LEFT + 0.105, y - 0.007, 0.034);
  write(context, 'Shrugs off', 0.36, y + 0.002, type);
  drawBadge(context, shrugs, 0.515, y - 0.007, 0.034);
  write(context, 'Flees for', 0.66, y + 0.002, type);
  const steps = 1 + dice.below(3);
  // Three badges end at 0.876 + 0.017 = 0.893, still within the right margin at 0.925.
  for (let cost = 0; cost < steps; cost++) drawBadge(context, element, 0.8 + cost * 0.038, y - 0.007, 0.034);
}

/** The label on the window's lower edge: what kind of creature this is. */
function drawKin(context: Context, face: CardFace, element: Element, { ink, trim }: Inks): void {
  // Seeded by the species and not by the illustration, so different drawings of one creature agree
  // on height and weight.
  const species = new Dice(seedOf(speciesOf(face.name)), 43);
  const height = species.between(0.2, 2.6);
  // Weight grows with the square of the height: 1.5 m at a factor of 20 gives 45 kg. Rounding up
  // keeps the smallest creatures at 1 kg instead of 0.
  const text = `${kinOf(species, element.token)}  ·  ${height.toFixed(1)} m  ·  ${Math.ceil(height ** 2 * species.between(8, 40))} kg`;
  context.beginPath();
  // Lies across the window's lower edge, from 0.685 to 0.721, so it has to be drawn after the
  // panels and the window's lines.
  context.roundRect(0.2, WINDOW.bottom - 0.017, 0.6, 0.036, 0.018);
  context.fillStyle = css(mix(trim, ink === WHITE ? NIGHT : WHITE, 0.12));
  context.fill();
  context.fillStyle = css(ink === WHITE ? NIGHT : WHITE);
  write(context, text, 0.5, WINDOW.bottom + 0.0095, {
    size: 0.0235,
    weight: 800,
    align: 'center',
    width: 0.56,
  });
}

function drawFoot(context: Context, face: CardFace, look: RarityLook, ink: Colour): void {
  const y = 1.338;
  context.save();
  context.translate(LEFT - 0.004, y - 0.04);
  // One unit of the symbol becomes 0.052 of the card's width. Restoring afterwards matters because
  // the text and gems below use card coordinates.
  context.scale(0.052, 0.052);
  paintSymbol(context, face.set.symbol);
  context.restore();
  context.fillStyle = css(ink);
  write(context, `${face.set.code}  ${face.number ?? ''}`, LEFT + 0.06, y - 0.006, {
    size: 0.0255,
    weight: 900,
    width: 0.34,
  });
  // Cards without a known artist leave the middle of the foot empty.
  if (face.artist) {
    context.fillStyle = css(ink, 0.8);
    write(context, `Drawn by ${face.artist}`, 0.5, y - 0.006, {
      size: 0.021,
      weight: 600,
      align: 'center',
      width: 0.3,
    });
  }
  for (let gem = 0; gem < look.gems; gem++) {
    // Gems line up from the right margin leftwards, at 0.913, 0.884 and so on. Each is 0.025 wide,
    // which leaves a gap of 0.004 before its outline is drawn.
    const x = RIGHT - 0.012 - gem * 0.029;
    context.beginPath();
    context.moveTo(x, y - 0.033);
    context.lineTo(x + 0.0125, y - 0.0145);
    context.lineTo(x, y + 0.004);
    context.lineTo(x - 0.0125, y - 0.0145);
    context.closePath();
    context.fillStyle = css(look.gem);
    context.fill();
    context.lineWidth = 0.003;
    context.strokeStyle = css(ink, 0.85);
    context.stroke();
  }
}
