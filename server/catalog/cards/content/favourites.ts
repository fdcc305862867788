/**
 * How popular a species is with collectors, from 0 (like any other) to 1. Popular ones come back in set after set, and
 * their cards cost more.
 */
const RANKS: [number, string][] = [
  [1, 'Charizard'],
  [0.85, 'Umbreon, Pikachu, Rayquaza, Lugia'],
  [0.72, 'Mewtwo, Gengar, Mew, Eevee, Sylveon, Espeon, Gyarados, Blastoise'],
  [
    0.55,
    'Venusaur, Dragonite, Snorlax, Lucario, Greninja, Glaceon, Leafeon, Vaporeon, Jolteon, Flareon, Giratina, ' +
      'Ho-Oh, Celebi, Latias, Latios, Arceus, Mimikyu, Gardevoir, Tyranitar',
  ],
  [
    0.35,
    'Charmander, Charmeleon, Squirtle, Bulbasaur, Psyduck, Ditto, Magikarp, Arcanine, Ninetales, Vulpix, Alakazam, ' +
      'Machamp, Articuno, Zapdos, Moltres, Lapras, Cubone, Togepi, Scizor, Suicune, Entei, Raikou, Jirachi, ' +
      'Salamence, Metagross, Garchomp, Zoroark, Reshiram, Zekrom, Dialga, Palkia, Darkrai, Bidoof, Decidueye, ' +
      'Rowlet, Gholdengo, Raichu, Chandelure, Absol, Milotic, Deoxys, Groudon, Kyogre, Pichu, Ceruledge, Armarouge',
  ],
];

export const FAVOURITES = new Map(
  RANKS.flatMap(([rank, names]) => names.split(', ').map((name): [string, number] => [name, rank])),
);
