import type { PortfolioHistoryAnswer, PortfolioHistoryPoint } from '@formats/portfolioHistory';
import { fallback, filledText, flag, isText, listOf, number, object, where } from '@app/utils/validation';

export type { PortfolioHistoryAnswer, PortfolioHistoryPoint };

function isDay(value: unknown): boolean {
  if (!isText(value) || !/^\d{4}-\d\d-\d\d$/.test(value)) return false;
  const date = new Date(`${value}T00:00:00Z`);
  return Number.isFinite(date.getTime()) && date.toISOString().startsWith(value);
}

const point = object<PortfolioHistoryPoint>({
  day: where(isDay),
  categoryId: where(Number.isInteger),
  cardsUsd: number,
  sealedUsd: number,
  cards: number,
  sealed: number,
  unpriced: number,
});

/** Null unless all of it can be used: a history with holes would show losses that never were. */
export const parseHistoryResponse = fallback(
  object<PortfolioHistoryAnswer>({ userId: filledText, points: listOf(point), truncated: flag }),
  null,
);
