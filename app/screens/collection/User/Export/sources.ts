/** The scan list and the centering results, for exports. Both tools are loaded on demand. */
import { getItemsByIds } from '@app/lib/catalog/queries';
import { useReloadableQuery } from '@app/lib/query';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

interface OtherSources {
  /** Copies in the scan list. */
  scanned: number;
  centered: { results: number; images: number };
}

const NOTHING: OtherSources = { scanned: 0, centered: { results: 0, images: 0 } };

const loadScanList = () => import('@app/lib/scanList').then(({ openScanList }) => openScanList());

async function countSources(): Promise<OtherSources> {
  const [scanList, { loadList }, { buildExportPlan, exportImageCounts }, { resolvePresentFaces }] =
    await Promise.all([
      loadScanList(),
      import('@app/lib/centering/storage'),
      import('@app/lib/centering/export/plan'),
      import('@app/lib/centering/export/run'),
    ]);
  const plan = buildExportPlan(loadList(), 'count');
  const present = plan.length > 0 ? await resolvePresentFaces(plan) : null;
  return {
    scanned: scanList.data.scanListStats.totalCount,
    centered: { results: plan.length, images: exportImageCounts(plan, present).images },
  };
}

/** Undefined until they are counted. */
export function useOtherSources(): OtherSources | undefined {
  const { data, error } = useReloadableQuery<OtherSources | undefined>(countSources, undefined, [], {
    maxAge: 0,
  });
  return error ? NOTHING : data;
}

/** Writes the scan list to the storage, since the latest scans may still be waiting for a debounced write. */
export async function storeScanList(): Promise<void> {
  (await loadScanList()).flushPendingWrites();
}

/** All saved centering results, with their photos. */
export async function centeringResults() {
  const [{ buildExportPlan, matchIdsOf, pricingSnapshot }, { loadList }] = await Promise.all([
    import('@app/lib/centering/export/plan'),
    import('@app/lib/centering/storage'),
  ]);
  const entries = loadList();
  const items = await getItemsByIds(matchIdsOf(buildExportPlan(entries, 'items'))).catch((error) => {
    recordErrorOnce(error);
    return new Map();
  });
  return { entries, onlyIds: null, mode: 'both', pricing: pricingSnapshot(store.getState(), items) } as const;
}
