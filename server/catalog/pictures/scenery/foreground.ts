/**
 * Draws plants and stones at the viewer's feet. They show on cards whose drawing fills them, below the part that is
 * hashed.
 */
import { at, type Brush } from '../brush';
import { mix, tone, WHITE, type Colour } from '../colour';
import type { Dice } from '../../dice';
import type { Light } from './light';
import type { PlaceName } from './places';
import { boulder, cloud, coral, crystal, tree, tufts } from './things';

const NIGHT: Colour = [22, 18, 50];

/**
 * Paints seven things from back to front, each lower and larger than the last: y goes from 0.95 to
 * 1.31 and size from 0.08 to 0.164. Later ones therefore overlap earlier ones.
 */
export function drawForeground(brush: Brush, place: PlaceName, dice: Dice, light: Light): void {
  for (let thing = 0; thing < 7; thing++) {
    const spot = at(brush, {
      x: dice.between(-0.05, 1.05),
      y: 0.95 + thing * 0.06,
      size: 0.08 + thing * 0.014,
    });
    // The nearer a thing, the darker: the share of night rises from 0.15 to 0.39.
    const near = (colour: Colour) => mix(colour, NIGHT, 0.15 + 0.04 * thing);
    switch (place) {
      case 'deep':
      case 'shore':
        coral(spot, dice, near(tone(0.7, 0.15, dice.between(0, 360))));
        break;
      case 'cave':
      case 'space':
      case 'burst':
        crystal(spot, near(light.bloom));
        break;
      case 'heights':
        // Clouds are enlarged four times, from 0.32 wide for the first to about 0.66 for the last.
        cloud(at(spot, { x: 0, y: 0, size: 4 }), dice, mix(WHITE, light.high, 0.1 * thing), 0.9);
        break;
      case 'meadow':
      case 'forest':
        tree(spot, dice, 'mushroom', near(light.bloom), light.rock);
        break;
      case 'snowfield':
        tree(spot, dice, 'pine', near(mix(light.plant, WHITE, 0.4)), near(light.rock));
        break;
      // Mountains, canyon, volcano, city, ruins and storm end up here, as would a newly added
      // place.
      default:
        boulder(spot, dice, near(light.rock));
    }
  }
  if (place !== 'deep' && place !== 'space' && place !== 'heights')
    tufts(brush, dice, 0.95, light.ground, light.bloom);
}
