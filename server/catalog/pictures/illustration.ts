/**
 * The drawing on a card, without frame and text. It covers the whole card, its subject in the upper half,
 * where most frames leave a window.
 */
import { at, type Brush } from './brush';
import { BODIES } from './creatures/bodies';
import { looksOf, speciesOf } from './creatures/looks';
import { Dice } from './dice';
import { elementOf, type Token } from './elements';
import { drawEnergy } from './energy';
import type { CardFace } from './faces';
import { lightOf } from './scenery/light';
import { drawForeground } from './scenery/foreground';
import { PLACES } from './scenery/places';
import { drawTrainer } from './trainers';

/** Where creatures of a type are met. */
const HOMES: Record<Token, readonly (keyof typeof PLACES)[]> = {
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

/** `layFoil` is called when only the background is there: what is in front of it keeps its colours. */
export function drawIllustration(brush: Brush, face: CardFace, layFoil?: () => void): void {
  const dice = new Dice(face.illustration, 3);
  const reprint = new Dice(face.illustration, face.variation);
  const crop = face.variation === 0 ? 0 : 0.012;
  const canvas = at(brush, {
    x: reprint.between(-crop, crop),
    y: reprint.between(-crop, crop),
    size: 1 + reprint.between(0, crop),
  });

  const element = elementOf(face.types[0]);
  const light = lightOf(dice, element.hue);
  const home = dice.chance(0.75)
    ? dice.pick(HOMES[element.token])
    : dice.pick(Object.keys(PLACES) as (keyof typeof PLACES)[]);
  const scene = tilted(canvas, dice.between(-0.14, 0.14), dice.chance(0.5));
  const paintFront = PLACES[home](scene, dice, light);
  if (brush.fine) drawForeground(canvas, home, dice.apart(), light);
  layFoil?.();

  if (face.kind === 'trainer') drawTrainer(canvas, speciesOf(face.name), dice);
  else if (face.kind === 'energy') drawEnergy(canvas, element, dice);
  else {
    const looks = looksOf(speciesOf(face.name), face.types[0]);
    const size = dice.between(0.46, 0.74);
    const place = {
      x: dice.between(0.36, 0.64),
      y: 0.7 - size * dice.between(0.4, 0.52),
      size,
      turn: dice.between(-0.16, 0.16),
      mirrored: dice.chance(0.5),
    };
    BODIES[looks.plan](at(canvas, place), looks, dice);
  }
  paintFront();
}

/** Turned around the middle of a frame's window. */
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
