/**
 * Clears away pictures that no list shows any more: replaced ones, those of deleted lists, and those uploaded for a
 * change that failed.
 */
import { getListRecords } from '@app/lib/userData/reads';
import { removeListImage } from '@app/services/listImages';
import { toUserDataError } from '@app/services/userData';
import { containerKey } from './keys';
import {
  aliasOf,
  blockedContainerKeys,
  getGeneration,
  isPending,
  OfflineWriteError,
  requestMark,
  TempInsertFailedError,
} from './pending';
import { isStale, type WriteContext } from './pipeline/context';

interface Images {
  gen: number;
  stored: Set<string>;
  /** A change failed that the backend may have kept. */
  isUnsure: boolean;
}

/** By list, while changes of it are under way. */
const imagesByList = new Map<string, Images>();

/**
 * Pictures of changes that failed without an answer, so that the backend may still show them. They are cleaned up after
 * the first sync that begins after their mark.
 */
let unsure: { gen: number; mark: number; stored: ReadonlySet<string> }[] = [];

/** To be called when a change of the list has ended, with every picture that it may have left behind. */
export function settleListImages(
  ctx: WriteContext,
  listId: string,
  images: readonly string[],
  failure?: unknown,
): void {
  if (isStale(ctx)) return;
  const id = aliasOf(listId);
  const known = imagesByList.get(id);
  imagesByList.delete(id);
  // A remnant of an earlier run: another device may show its picture.
  if (failure instanceof TempInsertFailedError && !failure.registered) return;

  const earlier = known?.gen === ctx.gen ? known : undefined;
  const all: Images = {
    gen: ctx.gen,
    stored: new Set([...(earlier?.stored ?? []), ...images.filter(Boolean)]),
    isUnsure: earlier?.isUnsure === true || mayBeKept(failure),
  };
  if (all.stored.size === 0) return;
  if (isPending(containerKey('c', id))) imagesByList.set(id, all);
  else if (all.isUnsure) unsure.push({ gen: ctx.gen, mark: requestMark(), stored: all.stored });
  else removeUnused(ctx.userId, all.stored);
}

/** Whether a failed request may have been carried out, with only its response lost. */
function mayBeKept(failure: unknown): boolean {
  if (failure === undefined || failure instanceof OfflineWriteError) return false;
  return ['timeout', 'network'].includes(toUserDataError(failure).kind);
}

/**
 * Cleans up pictures whose change had no answer: after a sync that began later, the device knows which pictures the
 * backend's lists show.
 */
export function settleImagesAfterSync({ userId }: WriteContext, startMark: number): void {
  unsure = unsure.filter(({ gen }) => gen === getGeneration());
  // A list that is changing may yet go back to a picture that it doesn't show now.
  if (blockedContainerKeys(startMark).some((key) => key.startsWith('c:'))) return;
  for (const { stored } of unsure.filter(({ mark }) => mark <= startMark)) removeUnused(userId, stored);
  unsure = unsure.filter(({ mark }) => mark > startMark);
}

/**
 * Keeps a picture that another list shows: a browser retries a request whose connection broke, also one that creates a
 * list.
 */
function removeUnused(userId: string, stored: ReadonlySet<string>): void {
  const shown = getListRecords().map(({ image }) => image);
  for (const image of stored) if (!shown.includes(image)) removeListImage(userId, image);
}
