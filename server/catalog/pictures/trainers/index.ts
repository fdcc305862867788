import { at, type Brush } from '../brush';
import { tone, WHITE } from '../colour';
import { Dice, seedOf } from '../dice';
import { ITEMS } from './items';
import { drawPerson } from './person';

const LOCALITY =
  /\b(stadium|city|town|tower|forest|lake|temple|park|mountain|ruins?|road|beach|island|valley|cave|garden|harbou?r|village|field|gym|lab|library|market)\b/i;
const PERSON =
  /\b(professor|captain|doctor|nurse|chef|ranger|guard|miner|sailor|hiker|coach|elder|scholar|twins?|boss|keeper|painter|singer)\b|['’]s\b/i;

/** A trainer card's thing, person or place: its name tells which, and every drawing of a name shows the same. */
export function drawTrainer(brush: Brush, name: string, pose: Dice): void {
  const who = new Dice(seedOf(name), 13);
  const person = PERSON.test(name) || who.chance(0.4);
  const [main, trim] = [
    tone(who.between(0.5, 0.8), 0.14, who.between(0, 360)),
    tone(who.between(0.5, 0.85), 0.12, who.between(0, 360)),
  ];
  const place = {
    x: pose.between(0.38, 0.62),
    y: pose.between(0.41, 0.48),
    size: pose.between(0.38, 0.54),
    turn: pose.between(-0.3, 0.3),
    mirrored: pose.chance(0.5),
  };
  if (LOCALITY.test(name)) return;
  if (person) {
    drawPerson(
      at(brush, { ...place, y: 0.5, size: pose.between(0.56, 0.8), turn: place.turn * 0.3 }),
      who,
      pose,
    );
    return;
  }
  brush.glow(place.x, place.y, place.size * 0.95, WHITE, 0.75);
  who.pick(ITEMS)(at(brush, place), main, trim);
}
