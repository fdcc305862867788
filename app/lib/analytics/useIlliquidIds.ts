import { useMemo } from 'react';
import { REGION_CATEGORY, type Region } from '@app/lib/catalog/regions';
import { illiquidIdsOf, marketIndexStore } from '@app/lib/market/files';
import { useIndexFile } from '@app/lib/market/hooks';

/**
 * Items that hardly anybody trades, so that a change of their price says nothing. Null while the files of the regions
 * aren't all here: then nothing is left out.
 */
export function useIlliquidIds(regions: readonly Region[]): ReadonlySet<number> | null {
  const useEntry = (region: Region) =>
    useIndexFile(marketIndexStore, regions.includes(region) ? REGION_CATEGORY[region] : null).entry;
  const [en, jp, zh] = [useEntry('en'), useEntry('jp'), useEntry('zh')];
  const [wantsEn, wantsJp, wantsZh] = [
    regions.includes('en'),
    regions.includes('jp'),
    regions.includes('zh'),
  ];
  return useMemo(() => {
    const wanted = [wantsEn && en, wantsJp && jp, wantsZh && zh].filter((entry) => entry !== false);
    if (!wanted.length || wanted.some((entry) => !entry?.payload)) return null;
    return new Set(wanted.flatMap((entry) => [...illiquidIdsOf(entry)]));
  }, [en, jp, zh, wantsEn, wantsJp, wantsZh]);
}
