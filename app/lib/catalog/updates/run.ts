/** One check for updates, over all categories. There is never more than one at a time. */
import { recordErrorOnce } from '@app/utils/logs';
import { CATEGORY_IDS, type CategoryId } from '@formats/cardData';
import { enqueueBackgroundBootstraps } from '../bootstrap/queue';
import {
  getManifest,
  getManifestCategory,
  manifestInFailureCooldown,
  refreshDataManifest,
} from '../dataManifest';
import { setLastCheckAt, setPricedAt } from '../status';
import { startCategory, type RunContext } from './jobs';
import { createCatalogNoticeReporter } from './noticeReporter';

let running: Promise<boolean> | undefined;

/** Returns whether all went well. Never fails. */
export function startOrJoinRun({ isRetry }: { isRetry: boolean }): Promise<boolean> {
  // Whoever calls during a check gets the same promise, and the `isRetry` of that call has no
  // effect. The variable is cleared after success and failure alike, or no further check could
  // start.
  running ??= run(isRetry)
    .catch((error) => {
      recordErrorOnce(error);
      return false;
    })
    .finally(() => {
      running = undefined;
    });
  return running;
}

async function run(isRetry: boolean): Promise<boolean> {
  // During the cooldown only a retry goes on to ask for the manifest again.
  if (!isRetry && manifestInFailureCooldown()) return false;
  const { ok } = await refreshDataManifest();
  const manifest = getManifest();
  if (!ok || !manifest) return false;

  const notice = createCatalogNoticeReporter();
  let applied = false;
  // The executor of the promise below runs at once, so this is the real resolver before any job
  // starts.
  let settleCatalog = () => {};
  const context: RunContext = {
    now: Date.now(),
    repairSince: manifest.repairSince,
    onChanges: { start: notice.start, applied: () => (applied = true) },
    onNoSpace: notice.noSpace,
    catalogSettled: new Promise((resolve) => (settleCatalog = resolve)),
  };

  const toInstall: CategoryId[] = [];
  const catalogDeltas: unknown[] = [];
  const priced: (Promise<boolean> | undefined)[] = [];
  const outcomes: Promise<boolean>[] = [];
  for (const category of CATEGORY_IDS) {
    const listed = getManifestCategory(category);
    if (!listed) continue;
    // Waits only until the category's jobs are started: their promises come inside an object,
    // which `await` doesn't look into.
    const { needsInstall, catalogDelta, priced: isPriced, outcome } = await startCategory(listed, context);
    if (needsInstall) toInstall.push(category);
    catalogDeltas.push(catalogDelta);
    priced.push(isPriced);
    outcomes.push(outcome);
  }
  // Price jobs wait for this. Failed catalogue jobs resolve too, so they can't keep the prices
  // waiting, and without any deltas it settles at once.
  void Promise.all(catalogDeltas).then(() => {
    settleCatalog();
    notice.end(applied);
  });
  // A category that needs an install has no `priced`, which counts as false, so the noted time
  // stays as it was.
  void Promise.all(priced).then((all) => all.every(Boolean) && setPricedAt(context.now));
  enqueueBackgroundBootstraps(toInstall);

  const succeeded = (await Promise.all(outcomes)).every(Boolean);
  // One false outcome is enough to leave the old time in place.
  if (succeeded) setLastCheckAt(Date.now());
  return succeeded;
}
