/** How an item's market price has moved over the window that a list shows. */
import { roundMarket } from '@formats/copyValue';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { ChangeWindow } from '@app/lib/catalog/regions';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, type Translate } from '@app/lib/i18n';
import { formatPct, shownSign } from '@app/lib/market/indexes';
import { pastValue } from './estimateChange';

export interface CellChange {
  window: ChangeWindow;
  pct: number | null;
  /** The direction of the percentage as shown: 0 for one that rounds to nothing. */
  sign: -1 | 0 | 1;
  /** With its sign, in the user's currency. */
  amount: string | null;
}

/**
 * Whether a version costs what the card's headline price says, to the rounding of shown prices. Only then does the
 * card's change of price hold for the version too.
 */
export const isHeadline = (usd: number | null, { headline }: Pick<CatalogItem, 'headline'>): boolean =>
  usd !== null && headline !== null && roundMarket(usd) === roundMarket(headline);

type MaybeChange = CellChange | null | undefined;

/** The amount is that of as many copies as the price beside it is for. */
export function cellChange(
  { changes, headline }: Pick<CatalogItem, 'changes' | 'headline'>,
  window: ChangeWindow,
  currency: DisplayCurrency,
  copies = 1,
): CellChange {
  const pct = Number.isFinite(changes[window]) ? changes[window] : null;
  const sign = shownSign(pct, 1);
  const past = Number.isFinite(headline) ? pastValue(headline!, pct) : null;
  const moved = sign === 0 || past === null ? null : copies * Math.abs(headline! - past);
  const money = formatConvertedPrice(moved, currency);
  return { window, pct, sign, amount: money && `${sign > 0 ? '+' : '-'}${money}` };
}

export function changeText(change: MaybeChange): string | null {
  if (change?.pct == null) return null;
  const percent = formatPct(change.pct, 1);
  return change.amount ? `${change.amount} · ${percent}` : percent;
}

const COLORS = { '-1': 'var(--on-loss-surface)', '0': 'var(--subtle-text)', '1': 'var(--on-gain-surface)' };

export const changeColor = (change: MaybeChange): string => COLORS[change?.sign ?? 0];

export function changeA11y(t: Translate, change: MaybeChange): string | null {
  if (change?.pct == null) return null;
  const move = t('components.market.moveA11y', {
    direction: t(`components.market.direction.${change.pct >= 0 ? 'up' : 'down'}`),
    pct: Math.abs(change.pct).toFixed(1),
  });
  return `${move}, ${t(`components.priceHistory.timeframesA11y.${change.window}`)}`;
}
