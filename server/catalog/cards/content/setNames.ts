/**
 * Names of the Japanese and Chinese sets, which come out in other cuts than the English ones: one word of each
 * list, paired so that no pair comes twice and neighbours share no word.
 */
const FIRST = (
  'Amber Silent Crimson Folded Hidden Ivory Restless Violet Paper Burning Distant Silver Sleeping Jade Broken ' +
  'Morning Velvet Hollow Electric Autumn Gilded Frozen Secret Wandering Cobalt Starlit Tangled Scarlet Gentle ' +
  'Thunder Lacquered Midnight Drifting Copper Eternal Misty Lucky Sapphire Forgotten Rising Emerald Whispering ' +
  'Painted Northern Wild Porcelain Radiant Shadowed Crystal Laughing Solar Ancient Coral Twin Winter Blazing ' +
  'Lunar Clouded Indigo'
).split(' ');
const SECOND = (
  'Carp Summit Parade Orchard Gate Tempest Lantern Arena Valley Mirror Rhapsody Fang Harbour Cyclone Garden ' +
  'Legend Bloom Fist Archive Horizon Crown Ember Voyage Feather Citadel Waltz Beast Ocean Compass Ronin Festival ' +
  'Spark Dynasty Forest Moon Engine Riddle Wing Bridge Phantom Shrine Tide Prophecy Kite Mask Peak Storm Petal ' +
  'Vanguard Bell Dream Trail Palace'
).split(' ');

export const setName = (index: number): string =>
  `${FIRST[index % FIRST.length]} ${SECOND[(index * 5) % SECOND.length]}`;
