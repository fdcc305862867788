/** The cards whose prices moved most in a week: on the market, or in the user's collection. */
import type { BoxPart } from '@platform/widgetHost';
import type { MoversPayload } from '@formats/widgetData';
import type { WidgetConfig } from '@app/lib/widgets/records';
import { moversFit } from '../fitting/lists';
import { ACCENT, pick, text, type Look } from '../kit';
import { wt } from '../texts';
import { listWidget } from './list';

/**
 * A region that isn't listed here gets no badge.
 */
const REGION_BADGES: Readonly<Record<string, string>> = { en: 'EN', jp: 'JP', zh: 'CN' };

export function MoversWidget({
  data,
  config,
  ...look
}: Look & { data: MoversPayload; config: WidgetConfig }): BoxPart {
  // Missing pieces drop out before the join, so no separator is left over: an absent region looks
  // up the empty key, finds nothing, and the title ends with the period.
  const title = [
    wt(data.source === 'my' ? 'moversMy' : 'moversMarket'),
    wt('period7d'),
    REGION_BADGES[data.region ?? ''],
  ];
  const header = text({
    text: title.filter(Boolean).join(' · '),
    size: 12,
    bold: true,
    color: pick(ACCENT, look.dark),
  });
  // Only the title, the fit and the words for an empty list are specific to movers; listWidget
  // makes the rest.
  return listWidget({
    ...{ data, config, look },
    fit: moversFit,
    // The same header is used whatever the layout.
    header: () => header,
    emptyText: wt('noMovers'),
  });
}
