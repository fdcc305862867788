/** The rarities in each language's catalogue, with the usual price of such a card in US dollars. */
interface Rarity {
  /**
   * Several English rarities can share one local name, so it can't be turned back into a key: "ACE
   * Rare" stands for both "Rare Ace" and "ACE SPEC Rare" here.
   */
  japanese: string;
  chinese: string;
  /**
   * The starting point of `worthOf` in `drafts.ts`, which multiplies it by popularity, age and
   * luck. Below 0.5, as with Common, Uncommon and Rare, popularity and age raise it less steeply.
   */
  price: number;
}

const rarity = (price: number, japanese: string, chinese: string): Rarity => ({ price, japanese, chinese });

/**
 * The keys are the English names. The same words can mean another rarity in another language: the
 * English "Hyper Rare" is "Ultra Rare" in Japanese, while the English "Ultra Rare" is "Super Rare"
 * there.
 */
export const RARITIES = {
  Common: rarity(0.07, 'Common', 'Common'),
  Uncommon: rarity(0.1, 'Uncommon', 'Uncommon'),
  Rare: rarity(0.2, 'Rare', 'Rare'),
  'Holo Rare': rarity(0.7, 'Holo Rare', 'Rare'),
  'Double Rare': rarity(1.1, 'Double Rare', 'Double Rare'),
  'Illustration Rare': rarity(7, 'Art Rare', 'Art Rare'),
  'Rare BREAK': rarity(2, 'Triple Rare', 'Super Rare'),
  'Rare Ace': rarity(4, 'ACE Rare', 'Super Rare'),
  'Ultra Rare': rarity(3, 'Super Rare', 'Super Rare'),
  'Special Illustration Rare': rarity(32, 'Special Art Rare', 'Special Art Rare'),
  'ACE SPEC Rare': rarity(2.5, 'ACE Rare', 'Double Rare'),
  'Shiny Rare': rarity(2.6, 'Shiny Rare', 'Shiny Rare'),
  'Shiny Holo Rare': rarity(2, 'Shiny Rare', 'Shiny Rare'),
  'Amazing Rare': rarity(1.6, 'Amazing Rare', 'Double Rare'),
  'Radiant Rare': rarity(1.1, 'Kagayaku', 'Double Rare'),
  'Prism Rare': rarity(0.9, 'Prism Rare', 'Double Rare'),
  'Hyper Rare': rarity(11, 'Ultra Rare', 'Hyper Rare'),
  'Secret Rare': rarity(14, 'Hyper Rare', 'Ultra Rare'),
  'Shiny Ultra Rare': rarity(10, 'Shiny Secret Rare', 'Shiny Rare'),
  'Mega Attack Rare': rarity(13, 'Mega Attack Rare', 'Special Art Rare'),
  'Mega Hyper Rare': rarity(70, 'Mega Ultra Rare', 'Hyper Rare'),
  'Classic Collection': rarity(3, 'Holo Rare', 'Rare'),
  'Black White Rare': rarity(90, 'Hyper Rare', 'Hyper Rare'),
  Promo: rarity(2, 'Promo', 'Promo'),
} satisfies Record<string, Rarity>;

export type RarityName = keyof typeof RARITIES;
