/** Brings the data of an account of the app's older generation into the user's account. The backend does the work. */
import { invokeFunction, type FunctionResult } from '@app/lib/functions';
import { supabase } from '@app/lib/supabase';
import type { V3MigrationSummary } from '@app/store/slices/temp';
import { recordErrorOnce } from '@app/utils/logs';

export const MIGRATE_FUNCTION = 'migrate-legacy-data';
const MIGRATE_TIMEOUT_MS = 75_000;
const MIGRATE_REGION = 'us-west-2';

export type V3MigrateAnswer =
  | { status: 'migrated'; summary: V3MigrationSummary }
  /** The next call goes on with the rest. */
  | { status: 'partial'; listsDone: number; listsTotal: number }
  /** Another device has begun it. */
  | { status: 'in_progress' | 'not_linked' };

/** An item that the import left out, or that waits until the catalogue knows it. */
export interface V3ImportDetail {
  displayName: string;
  quantity: number;
  source: 'collection' | 'wishlist';
  reason: 'excluded' | 'no_standard' | 'unknown_card';
  /** The name of the list that it was meant for. */
  targetName: string | null;
}

const COUNTS = [
  'lists',
  'listsSkippedEmpty',
  'copies',
  'wishlistEntries',
  'parked',
  'parkedExcluded',
  'imagesSkipped',
] as const satisfies (keyof V3MigrationSummary)[];

const isCount = (value: unknown): value is number => Number.isInteger(value) && (value as number) >= 0;

export function parseMigrateResponse(value: unknown): V3MigrateAnswer | null {
  const { status, summary, listsDone, listsTotal } = (value ?? {}) as Record<string, unknown>;
  switch (status) {
    case 'migrated': {
      const counts = (summary ?? {}) as Record<string, unknown>;
      if (!COUNTS.every((name) => isCount(counts[name]))) return null;
      return {
        status,
        summary: Object.fromEntries(
          COUNTS.map((name) => [name, counts[name]]),
        ) as unknown as V3MigrationSummary,
      };
    }
    case 'partial':
      return isCount(listsDone) && isCount(listsTotal) ? { status, listsDone, listsTotal } : null;
    case 'in_progress':
    case 'not_linked':
      return { status };
    default:
      return null;
  }
}

/** Begins the import, or goes on with it. The names are for what had none in the older account. */
export async function migrateLegacyData(names: {
  wishlistName: string;
  untitledListName: string;
}): Promise<FunctionResult<V3MigrateAnswer>> {
  const answer = await invokeFunction(MIGRATE_FUNCTION, names, {
    timeoutMs: MIGRATE_TIMEOUT_MS,
    region: MIGRATE_REGION,
  });
  if (!answer.ok) return answer;
  const data = parseMigrateResponse(answer.data);
  if (data) return { ok: true, data };
  recordErrorOnce(new Error(`${MIGRATE_FUNCTION}: malformed answer`));
  return { ok: false, code: 'internal', status: 200, retryAfter: null };
}

/** Whether the older account holds anything; null when that isn't known. */
export async function fetchHasLegacyData(userId: string): Promise<boolean | null> {
  try {
    const client = await supabase();
    const { data } = await client.from('users').select('v3_legacy_summary').eq('id', userId).maybeSingle();
    const { hasLegacyData } = (data?.v3_legacy_summary ?? {}) as { hasLegacyData?: unknown };
    return typeof hasLegacyData === 'boolean' ? hasLegacyData : null;
  } catch {
    return null;
  }
}

let details: { userId: string; rows: Promise<V3ImportDetail[]> } | undefined;

export const clearV3ImportDetailsCache = (): void => void (details = undefined);

/** Cached, so that each user's details are fetched once. */
export function fetchV3ImportDetails(userId: string): Promise<V3ImportDetail[]> {
  if (details?.userId === userId) return details.rows;
  const asked = { userId, rows: readDetails() };
  details = asked;
  asked.rows.catch(() => {
    if (details === asked) details = undefined;
  });
  return asked.rows;
}

async function readDetails(): Promise<V3ImportDetail[]> {
  const client = await supabase();
  const { data, error } = await client.rpc('my_v3_import_details');
  if (error) throw error;
  return ((data ?? []) as Record<string, unknown>[]).map((row) => ({
    displayName: String(row.display_name ?? ''),
    quantity: Number(row.quantity ?? 0),
    source: row.source === 'wishlist' ? 'wishlist' : 'collection',
    reason: row.reason === 'excluded' || row.reason === 'no_standard' ? row.reason : 'unknown_card',
    targetName: typeof row.target_name === 'string' ? row.target_name : null,
  }));
}
