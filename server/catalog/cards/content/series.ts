/**
 * The series of the English catalogue and their sets, in order of release. `*` marks a small set between two large
 * ones, `**` an anniversary set, which brings the oldest cards again. The list runs some years ahead: a set appears
 * when its release date has come.
 */
export interface SeriesPlan {
  name: string;
  code: string;
  /** Month of the first set; the sets are spread evenly up to the next series. */
  from: string;
  /** The printed total of the series' large sets. */
  size: number;
  rules: Rules;
  sets: string[];
}

/** Which special kinds of cards a series has; see `rules.ts`. */
export type Rules =
  'plain' | 'shore' | 'level' | 'prime' | 'capital' | 'break' | 'pair' | 'giant' | 'modern' | 'mega';

const series = (name: string, code: string, from: string, size: number, rules: Rules, sets: string) => ({
  name,
  code,
  from,
  size,
  rules,
  sets: sets.split(', '),
});

export const SERIES: SeriesPlan[] = [
  series(
    'First Light',
    'FL',
    '1999-01',
    112,
    'plain',
    'Base Set, Mossy Hollow, Tidewatch, Lanterns at Dusk, The Old Quarry, Market Square, Winter Pass',
  ),
  series(
    'Long Road',
    'LR',
    '2001-02',
    122,
    'plain',
    'Long Road, Border Towns, Salt Flats, Nightferry, Summer Fair',
  ),
  series(
    'Skyharbour',
    'SH',
    '2002-09',
    158,
    'plain',
    'Skyharbour, Cloud Market, The Wind Rider, Glass Meadow',
  ),
  series(
    'Wild Coast',
    'WC',
    '2003-10',
    128,
    'shore',
    "Wild Coast, Kelp Forest, Smuggler's Cove, Beacon Island, Red Cliffs, *Castaway Collection, " +
      'Sunken Bells, The Long Swim, Amber Shore, Stormglass, Pearl Divers, Coral Court, Last Ferry Home',
  ),
  series(
    'Clockwork City',
    'CC',
    '2007-02',
    142,
    'level',
    'Clockwork City, Brass Garden, Midnight Tram, Rooftop Tales, Hall of Gears, *Pocket Watch, ' +
      'Rust and Roses, The Ninth Bell, Steam and Sparks',
  ),
  series(
    'Two Summits',
    'TS',
    '2009-05',
    130,
    'prime',
    "Two Summits, Avalanche, The Hermit's Trail, Thin Air, *Base Camp, Snowblind, Summit Fire",
  ),
  series(
    'Painted Desert',
    'PD',
    '2011-03',
    146,
    'capital',
    'Painted Desert, Mirage Caravan, Bone Valley, Oasis Nights, *Vault of Sand, Scorched Throne, Star Well, ' +
      'Glass Dunes, The Burning Map, Sandglass',
  ),
  series(
    'Deepwood',
    'DW',
    '2013-11',
    150,
    'break',
    'Deepwood, Crooked Roots, Moonlit Hunt, Mushroom Ring, Thorn Palace, *Twenty Winters, Honey and Smoke, ' +
      'The Hollow King, Antler Crown, Wolf Winter, The Last Leaf',
  ),
  series(
    'Tidal Gate',
    'TD',
    '2017-02',
    218,
    'pair',
    'Tidal Gate, Undertow, Harbour of Ghosts, *Glittering Shoals, Leviathan Song, Monsoon, Lighthouse War, ' +
      '*Treasure Diver, Black Current, Siren Circuit, Drowned Stars, Kingfisher, *Secret Lagoon, Homeward Sail',
  ),
  series(
    'Banner & Blade',
    'BB',
    '2020-02',
    224,
    'giant',
    "Banner & Blade, Siege Weather, *Squire's Vault, Wandering Knights, Castle in the Clouds, **Jubilee, " +
      "Dragon Tax, Royal Masquerade, The Broken Truce, Winter Throne, *Crown Jewels, The Jester's Gambit, " +
      'Oathbound, *Field of Honour',
  ),
  series(
    'Lost Atlas',
    'LA',
    '2023-03',
    218,
    'modern',
    'Lost Atlas, Uncharted, Paper Lanterns, *The First Expedition, Bridge of Stars, *Hidden Valleys, Wayfinder, ' +
      'Velvet Jungle, *Night Camp, Caves of Echo, Northern Lights, *Prism Lake, Comet Trail, Edge of the Map',
  ),
  series(
    'Daybreak Circuit',
    'DC',
    '2025-09',
    204,
    'mega',
    'Daybreak Circuit, Neon Harbour, **Thirty Candles, Voltage Parade, Rooftop Rally, Night Signal, ' +
      '*Golden Hour, Festival of Engines, Sky Arcade, Midnight Broadcast, *Afterglow, Encore',
  ),
  series(
    'Garden of Ages',
    'GA',
    '2028-03',
    190,
    'modern',
    'Garden of Ages, Rain on Slate, The Beekeeper, *Greenhouse, Walled Orchard, Ivy Court, Seeds of War, ' +
      '*Herbarium, Evening Primrose, Stone Lions, Harvest Gate, First Snow',
  ),
  series(
    'Polar Sea',
    'PS',
    '2030-09',
    194,
    'mega',
    'Polar Sea, Pack Ice, Aurora Station, *Message in a Bottle, The White Whale, Midnight Sun, Sledge Dogs, ' +
      '*Northern Cabinet, Frozen Choir, Icebreaker, The Long Thaw, Open Water',
  ),
  series(
    'Ringing Hills',
    'RH',
    '2033-03',
    198,
    'modern',
    'Ringing Hills, Shepherd Moon, Tin Whistle, *Travelling Players, Valley of Drums, Bellfounder, Echo Chamber, ' +
      '*Songbook, Thunder Choir, The Quiet Village, Finale, Curtain Call',
  ),
];

/** The month in which the last series ends. */
export const SERIES_END = '2035-09';
