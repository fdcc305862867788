/** Brings the data of an account of the app's older generation into the user's account. The backend does the work. */
import { queryFunction, type FunctionResult } from '@app/lib/functions';
import { supabase } from '@app/lib/supabase';
import type { V3MigrationSummary } from '@app/store/slices/temp';
import {
  anyOf,
  count,
  fallback,
  fieldsOf,
  flag,
  INVALID,
  number,
  object,
  oneOf,
  text,
  textOrNull,
  validOf,
} from '@app/utils/validation';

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

const summary = object<V3MigrationSummary>({
  lists: count,
  listsSkippedEmpty: count,
  copies: count,
  wishlistEntries: count,
  parked: count,
  parkedExcluded: count,
  imagesSkipped: count,
});

const migrateAnswer = anyOf<V3MigrateAnswer>(
  object({ status: oneOf('migrated'), summary }),
  object({ status: oneOf('partial'), listsDone: count, listsTotal: count }),
  object({ status: oneOf('in_progress', 'not_linked') }),
);

/** Begins the import, or goes on with it. The names are for what had none in the older account. */
export const migrateLegacyData = (names: {
  wishlistName: string;
  untitledListName: string;
}): Promise<FunctionResult<V3MigrateAnswer>> =>
  queryFunction(MIGRATE_FUNCTION, migrateAnswer, names, {
    timeoutMs: MIGRATE_TIMEOUT_MS,
    region: MIGRATE_REGION,
  });

const legacySummary = fallback(object({ hasLegacyData: flag }), { hasLegacyData: null });

/** Whether the older account holds anything; null when that isn't known. */
export async function fetchHasLegacyData(userId: string): Promise<boolean | null> {
  try {
    const client = await supabase();
    const { data } = await client.from('users').select('v3_legacy_summary').eq('id', userId).maybeSingle();
    return legacySummary(fieldsOf(data).v3_legacy_summary).hasLegacyData;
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

const importDetails = validOf(
  object({
    display_name: fallback(text, ''),
    quantity: fallback(number, 0),
    source: fallback(oneOf('collection', 'wishlist'), 'collection'),
    reason: fallback(oneOf('excluded', 'no_standard', 'unknown_card'), 'unknown_card'),
    target_name: textOrNull,
  }),
);

async function readDetails(): Promise<V3ImportDetail[]> {
  const client = await supabase();
  const { data, error } = await client.rpc('my_v3_import_details');
  if (error) throw error;
  const rows = importDetails(data ?? []);
  if (rows === INVALID) throw new Error('my_v3_import_details: malformed answer');
  return rows.map(({ display_name, quantity, source, reason, target_name }) => ({
    displayName: display_name,
    quantity,
    source,
    reason,
    targetName: target_name,
  }));
}
