/** The history of a collection's value, as the backend returns it. */

/** The worth on one day in one category of the catalogue, in US dollars. */
export interface PortfolioHistoryPoint {
  /** The date, such as 2026-12-24. */
  day: string;
  categoryId: number;
  cardsUsd: number;
  sealedUsd: number;
  cards: number;
  sealed: number;
  /** Copies that had no price. */
  unpriced: number;
}

export interface PortfolioHistoryAnswer {
  userId: string;
  points: PortfolioHistoryPoint[];
  /** Some days were left out. */
  truncated: boolean;
}
