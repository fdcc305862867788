/** The label of a market mover for screen readers. */
import type { Translate } from '@app/lib/i18n';

export function moverLabel(
  t: Translate,
  name: string | undefined,
  changePct: number,
  price: string | null,
  badges: readonly string[] = [],
): string {
  // Without a name nothing else is spoken, even if price and change are known.
  if (!name) return t('common.loading');
  // The direction carries the sign, so the number is spoken without it: -3.27 becomes down and
  // 3.3. Zero counts as up.
  const move = t('components.market.moveA11y', {
    direction: t(`components.market.direction.${changePct >= 0 ? 'up' : 'down'}`),
    pct: Math.abs(changePct).toFixed(1),
  });
  const label = price
    ? t('components.market.tileA11y', { name, move, price })
    : t('components.market.tileA11yNoPrice', { name, move });
  if (badges.length === 0) return label;
  const marks = badges.join(t('components.market.badge.join'));
  return t('components.market.tileA11yBadges', { label, badges: marks });
}
