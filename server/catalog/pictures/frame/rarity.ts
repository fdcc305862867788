/** How rare a card looks: rarer ones have more gems, shine, and give the drawing more room. */
import { tone, type Colour } from '../colour';

export interface RarityLook {
  /** `window`: framed; `full`: the drawing lies under everything; `poster`: little but the drawing. */
  layout: 'window' | 'full' | 'poster';
  finish: 'plain' | 'holo' | 'foil' | 'gold' | 'rainbow';
  gems: number;
  gem: Colour;
}

const GREY = tone(0.62, 0.02, 260);
const GREEN = tone(0.66, 0.15, 150);
const BLUE = tone(0.62, 0.16, 250);
const VIOLET = tone(0.6, 0.2, 310);
const ROSE = tone(0.66, 0.2, 10);
const GOLD = tone(0.8, 0.15, 85);

const plain = (gems: number, gem: Colour): RarityLook => ({ layout: 'window', finish: 'plain', gems, gem });

/** The first that fits a rarity's text, the more precious before the plainer whose words they contain. */
const LOOKS: readonly (readonly [RegExp, RarityLook])[] = [
  [/hyper|mega|black white|futuristic|legend/i, { layout: 'full', finish: 'gold', gems: 5, gem: GOLD }],
  [
    /secret|rainbow|rgb|shiny_ultra|shiny ultra|shiny gx|\bace\b|holo star/i,
    { layout: 'full', finish: 'rainbow', gems: 5, gem: ROSE },
  ],
  [/special|character super|gallery rare ultra/i, { layout: 'poster', finish: 'foil', gems: 5, gem: GOLD }],
  [
    /illustration|\bart\b|character|gallery|shiny|shining|amazing|radiant|kagayaku/i,
    { layout: 'poster', finish: 'holo', gems: 4, gem: GOLD },
  ],
  [/ultra-rare (un)?common/i, plain(2, VIOLET)],
  [
    /ultra|super|prime|prism|break|lv\.x|trainer rare|holo ex/i,
    { layout: 'full', finish: 'foil', gems: 4, gem: VIOLET },
  ],
  [/double|triple|holo v|holo gx/i, { layout: 'full', finish: 'holo', gems: 4, gem: BLUE }],
  [/holo|classic|pikachu/i, { layout: 'window', finish: 'holo', gems: 3, gem: GOLD }],
  [/promo/i, { layout: 'window', finish: 'holo', gems: 1, gem: ROSE }],
  [/uncommon/i, plain(2, GREEN)],
  [/common/i, plain(1, GREY)],
  [/rare/i, plain(3, BLUE)],
];

export function rarityLook(rarity: string | undefined): RarityLook {
  return LOOKS.find(([text]) => text.test(rarity ?? ''))?.[1] ?? plain(0, GREY);
}
