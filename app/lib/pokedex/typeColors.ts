/** The colours of types, the names of generations, and which text can be read on a colour. */

export const POKEMON_TYPE_COLORS = {
  Normal: '#A8A77A',
  Fire: '#EE8130',
  Water: '#6390F0',
  Electric: '#F7D02C',
  Grass: '#7AC74C',
  Ice: '#96D9D6',
  Fighting: '#C22E28',
  Poison: '#A33EA1',
  Ground: '#E2BF65',
  Flying: '#A98FF3',
  Psychic: '#F95587',
  Bug: '#A6B91A',
  Rock: '#B6A136',
  Ghost: '#735797',
  Dragon: '#6F35FC',
  Dark: '#705746',
  Steel: '#B7B7CE',
  Fairy: '#D685AD',
} as const;

type PokemonType = keyof typeof POKEMON_TYPE_COLORS;

export const ALL_POKEMON_TYPES = Object.keys(POKEMON_TYPE_COLORS) as PokemonType[];

export const colorOfType = (type: string | null): string | undefined =>
  (POKEMON_TYPE_COLORS as Readonly<Record<string, string>>)[type ?? ''];

/** The card game has fewer types than the Pokédex, and names of its own for some. */
export const TCG_TYPE_COLORS: Readonly<Record<string, string>> = {
  Colorless: POKEMON_TYPE_COLORS.Normal,
  Darkness: POKEMON_TYPE_COLORS.Dark,
  Dragon: POKEMON_TYPE_COLORS.Dragon,
  Fairy: POKEMON_TYPE_COLORS.Fairy,
  Fighting: POKEMON_TYPE_COLORS.Fighting,
  Fire: POKEMON_TYPE_COLORS.Fire,
  Grass: POKEMON_TYPE_COLORS.Grass,
  Lightning: POKEMON_TYPE_COLORS.Electric,
  Metal: POKEMON_TYPE_COLORS.Steel,
  Psychic: POKEMON_TYPE_COLORS.Psychic,
  Water: POKEMON_TYPE_COLORS.Water,
};

export const GENERATION_LABELS: Readonly<Record<number, string>> = {
  1: 'Generation I — Kanto',
  2: 'Generation II — Johto',
  3: 'Generation III — Hoenn',
  4: 'Generation IV — Sinnoh',
  5: 'Generation V — Unova',
  6: 'Generation VI — Kalos',
  7: 'Generation VII — Alola',
  8: 'Generation VIII — Galar',
  9: 'Generation IX — Paldea',
};

export const GENERATION_ROMAN = ['I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX'] as const;

/** One channel, 0 to 255, as an amount of light. */
export function srgbToLinear(channel: number): number {
  const value = channel / 255;
  return value <= 0.03928 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
}

export const luminanceOf = (red: number, green: number, blue: number): number =>
  0.2126 * srgbToLinear(red) + 0.7152 * srgbToLinear(green) + 0.0722 * srgbToLinear(blue);

/** The luminance of a colour of three or six hexadecimal digits; an opacity behind them doesn't count. */
export function relativeLuminance(color: string): number {
  const digits = color.replace('#', '');
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  const channel = (at: number) => parseInt(full.slice(at, at + 2), 16);
  return luminanceOf(channel(0), channel(2), channel(4));
}

export const contrastRatio = (one: number, other: number): number =>
  (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);

const DARK_TEXT_LUMINANCE = 0.0146;

/** The text colour that reads better on the given one. */
export function textOnType(color: string): '#202124' | '#FFF' {
  const luminance = relativeLuminance(color);
  return contrastRatio(1, luminance) <= contrastRatio(luminance, DARK_TEXT_LUMINANCE) ? '#202124' : '#FFF';
}
