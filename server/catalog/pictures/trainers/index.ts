/*
 * Draws the picture of a trainer card from two sources of chance: one seeded by the card's name,
 * which settles what is shown and its colours, and one passed in, which settles place, size and
 * tilt. Supporters become a person, Stadiums draw nothing, and other kinds become a thing found by
 * words in the name. Things share one signature, so the table can hold them side by side and the
 * caller need not know which it got.
 */
import { at, type Brush } from '../brush';
import { tone, WHITE } from '../colour';
import { Dice, seedOf } from '../../dice';
import * as gear from './gear';
import type { DrawItem } from './item';
import * as outfit from './outfit';
import { drawPerson } from './person';

/** The drawings for words in a card's name. Other names get one of these at random. */
const ITEMS: readonly (readonly [RegExp, DrawItem])[] = [
  [/flask|potion|smoke|medicine/i, gear.flask],
  [/bag|satchel|pack/i, gear.satchel],
  [/book|almanac|page|notes|diary/i, gear.book],
  [/map|chart|letter|plan/i, gear.chart],
  [/lantern|lamp|flare|candle/i, gear.lantern],
  [/compass|watch|metronome/i, gear.compass],
  [/key|fork/i, gear.key],
  [/hourglass|clock/i, gear.hourglass],
  [/basket|berry|breakfast|fruit/i, gear.basket],
  [/kettle|tea/i, gear.kettle],
  [/radio|recording|batter|magnet/i, gear.radio],
  [/charm|anklet|collar|ring\b|gem|feather/i, gear.charm],
  [/umbrella/i, outfit.umbrella],
  [/drum/i, outfit.drum],
  [/ticket|coupon|postcard|fortune/i, outfit.ticket],
  [/cake|pie/i, outfit.cake],
  [/kite/i, outfit.kite],
  [/boat|raft/i, outfit.boat],
  [/parcel|crate|box|gift/i, outfit.parcel],
  [/jam|jar|marble|bottle|water/i, outfit.jar],
  [/goggle|glasses/i, outfit.goggles],
  [/bell/i, outfit.bell],
  [/hat|crown/i, outfit.hat],
  [/buckler|shield|guard/i, outfit.shield],
  [/coat|vest|cloak/i, outfit.coat],
  [/scarf|blanket|mitten/i, outfit.scarf],
  [/hammer|rod/i, outfit.hammer],
  [/flute|whistle/i, outfit.flute],
];

/** A trainer card's person or thing. It follows from the name, so that all drawings of a name show the same. */
export function drawTrainer(brush: Brush, name: string, kind: string | undefined, pose: Dice): void {
  if (kind === 'Stadium') return;
  const who = new Dice(seedOf(name), 13);
  // Drawn before the kinds part ways, so both use the same first two values; a person takes only
  // 0.3 of the tilt, at most 0.09.
  const [x, turn] = [pose.between(0.36, 0.64), pose.between(-0.3, 0.3)];
  if (kind === 'Supporter') {
    drawPerson(at(brush, { x, y: 0.5, size: pose.between(0.56, 0.8), turn: turn * 0.3 }), who, pose);
    return;
  }
  const place = {
    x,
    y: pose.between(0.38, 0.48),
    size: pose.between(0.38, 0.56),
    turn,
    mirrored: pose.chance(0.5),
  };
  const [main, trim] = [0.14, 0.12].map((strength) =>
    tone(who.between(0.5, 0.82), strength, who.between(0, 360)),
  );
  // The first match wins, so the table's order counts: "Berry Jam" becomes a basket, not a jar.
  // The random pick comes after the colours are drawn, so it can't change them.
  const [, drawItem] = ITEMS.find(([words]) => words.test(name)) ?? who.pick(ITEMS);
  brush.glow(place.x, place.y, place.size * 0.95, WHITE, 0.75);
  drawItem(at(brush, place), main!, trim!);
}
