import type { PortfolioHistoryAnswer, PortfolioHistoryPoint } from '@formats/portfolioHistory';

export type { PortfolioHistoryAnswer, PortfolioHistoryPoint };

const AMOUNTS = ['cardsUsd', 'sealedUsd', 'cards', 'sealed', 'unpriced'] as const;

/** The answer if all of it can be used: a history with holes would show losses that never were. */
export function parseHistoryResponse(value: unknown): PortfolioHistoryAnswer | null {
  if (!isRecord(value)) return null;
  const { userId, points, truncated } = value;
  if (typeof userId !== 'string' || !userId || !Array.isArray(points) || typeof truncated !== 'boolean') {
    return null;
  }
  return points.every(isPoint) ? { userId, points: points.map(onlyPoint), truncated } : null;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  value instanceof Object && !Array.isArray(value);

const isPoint = (value: unknown): value is PortfolioHistoryPoint =>
  isRecord(value) &&
  isDay(value.day) &&
  Number.isInteger(value.categoryId) &&
  AMOUNTS.every((amount) => Number.isFinite(value[amount]));

function isDay(value: unknown): boolean {
  if (typeof value !== 'string' || !/^\d{4}-\d\d-\d\d$/.test(value)) return false;
  const date = new Date(`${value}T00:00:00Z`);
  return Number.isFinite(date.getTime()) && date.toISOString().startsWith(value);
}

const onlyPoint = ({
  day,
  categoryId,
  cardsUsd,
  sealedUsd,
  cards,
  sealed,
  unpriced,
}: PortfolioHistoryPoint) => ({ day, categoryId, cardsUsd, sealedUsd, cards, sealed, unpriced });
