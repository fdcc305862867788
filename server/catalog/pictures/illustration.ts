/**
 * The drawing on a card, without frame and text. It covers the whole card, its subject in the upper half,
 * where most frames leave a window.
 */
import { at, type Brush } from './brush';
import { BODIES } from './creatures/bodies';
import { looksOf, speciesOf, type Plan } from './creatures/looks';
import { BLACK, mix } from './colour';
import { Dice } from '../dice';
import { elementOfCard, type Token } from './elements';
import { drawEnergy } from './energy';
import type { CardFace } from './faces';
import { lightOf } from './scenery/light';
import { drawForeground } from './scenery/foreground';
import { PLACES, type PlaceName } from './scenery/places';
import { dapples } from './scenery/things';
import { drawTrainer } from './trainers';

/** The scenes in which creatures of a type are shown. */
const HOMES: Record<Token, readonly PlaceName[]> = {
  leaf: ['forest', 'meadow', 'forest', 'ruins', 'mountains', 'heights'],
  flame: ['volcano', 'canyon', 'volcano', 'burst', 'city', 'meadow'],
  drop: ['deep', 'shore', 'deep', 'shore', 'storm', 'snowfield'],
  bolt: ['storm', 'city', 'burst', 'mountains', 'meadow', 'canyon'],
  eye: ['space', 'ruins', 'cave', 'burst', 'city', 'forest'],
  rock: ['canyon', 'mountains', 'cave', 'ruins', 'burst', 'shore'],
  moon: ['ruins', 'city', 'cave', 'storm', 'forest', 'space'],
  gear: ['city', 'snowfield', 'mountains', 'cave', 'storm', 'burst'],
  blossom: ['heights', 'meadow', 'forest', 'space', 'shore', 'burst'],
  scale: ['mountains', 'heights', 'storm', 'volcano', 'ruins', 'space'],
  star: ['meadow', 'heights', 'city', 'mountains', 'snowfield', 'shore'],
};

/** The scenes for stadium cards, by words in their names. */
const NAMED: readonly (readonly [RegExp, PlaceName])[] = [
  [/mine|cave|tunnel/i, 'cave'],
  [/canyon|desert/i, 'canyon'],
  [/frozen|snow|\bice\b/i, 'snowfield'],
  [/sunken|reef/i, 'deep'],
  [/harbour|beach|float|island/i, 'shore'],
  [/market|alley|arena|wheel|city|street/i, 'city'],
  [/greenhouse|forest|garden/i, 'forest'],
  [/field|windmill|farm/i, 'meadow'],
  [/bridge|tower|sky/i, 'heights'],
  [/shrine|temple|ruin|observatory/i, 'ruins'],
];

/** The body shapes that fly or swim. They are drawn at any angle; all others only lean a little. */
const AFLOAT = new Set<Plan>(['bird', 'fish', 'moth', 'wisp', 'jelly', 'drake', 'serpent']);

/** Draws the background, calls `layFoil`, and draws the foreground, which thus keeps its colours. */
export function drawIllustration(brush: Brush, face: CardFace, layFoil?: () => void): void {
  const dice = new Dice(face.illustration, 3);
  const reprint = new Dice(face.illustration, face.variation);
  const crop = face.variation === 0 ? 0 : 0.012;
  const canvas = at(brush, {
    x: reprint.between(-crop, crop),
    y: reprint.between(-crop, crop),
    size: 1 + reprint.between(0, crop),
  });

  const element = elementOfCard(face);
  const light = lightOf(dice, element.hue);
  const home = homeOf(face, element.token, dice);
  const scene = tilted(canvas, dice.between(-0.14, 0.14), dice.chance(0.5));
  const paintFront = PLACES[home](scene, dice, light);
  dapples(canvas, dice, light.sun, mix(light.high, BLACK, 0.25));
  if (brush.fine) drawForeground(canvas, home, dice.apart(), light);
  layFoil?.();

  if (face.kind === 'trainer') drawTrainer(canvas, face.name, face.stage, dice);
  else if (face.kind === 'energy') drawEnergy(canvas, element, dice);
  else drawCreatures(canvas, face, dice);
  paintFront();
}

function homeOf({ name, stage }: CardFace, token: Token, dice: Dice): PlaceName {
  const named = stage === 'Stadium' && NAMED.find(([words]) => words.test(name));
  if (named) return named[1];
  return dice.pick(dice.chance(0.75) ? HOMES[token] : (Object.keys(PLACES) as PlaceName[]));
}

/** One creature, or two side by side where the card bears two names. */
function drawCreatures(brush: Brush, face: CardFace, dice: Dice): void {
  const names = face.name.split(' & ');
  names.forEach((name, index) => {
    const looks = looksOf(speciesOf(name), face.types[0]);
    const size = dice.between(0.42, 0.76) * (names.length > 1 ? 0.76 : 1);
    const room = 0.24 - (size - 0.42) * 0.35;
    const lean = AFLOAT.has(looks.plan) ? 0.34 : 0.14;
    const place = {
      x: names.length > 1 ? 0.28 + 0.44 * index : dice.between(0.5 - room, 0.5 + room),
      // Rather its feet are cut off than its head.
      y: Math.max(0.72 - size * dice.between(0.36, 0.66), 0.1 + size * 0.52),
      size,
      turn: dice.between(-lean, lean),
      mirrored: dice.chance(0.5),
    };
    BODIES[looks.plan](at(brush, place), looks, dice);
  });
}

/** A brush that rotates everything around the middle of the frame's window. */
function tilted(brush: Brush, turn: number, mirrored: boolean): Brush {
  const [x, y] = [0.5, 0.42];
  const side = mirrored ? -1 : 1;
  return at(brush, {
    x: x - x * side * Math.cos(turn) + y * Math.sin(turn),
    y: y - x * side * Math.sin(turn) - y * Math.cos(turn),
    size: 1,
    turn,
    mirrored,
  });
}
