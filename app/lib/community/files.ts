/** Fetches the statistics of all collectors, which are public and the same for everybody. */
import type { CategoryId } from '@formats/cardData';
import type { CommunityManifest, CommunityStatRow, CommunityStatsPayload } from '@formats/marketFiles';
import { SUPABASE_URL } from '@app/config/backend';
import { fetchWithTimeout } from '@app/lib/catalog/service/transport';
import { createIndexFileStore, type FileReference, type IndexFileLocator } from '@app/lib/market/files/store';
import { readStoredJson } from '@app/utils/storedJson';
import { isObject, isText, number, object, where } from '@app/utils/validation';
import { keyValueStore } from '@platform/keyValue';

/**
 * Ends in a slash, because the paths of the manifest are appended as they are.
 */
export const COMMUNITY_BUCKET_BASE = `${SUPABASE_URL}/storage/v1/object/public/community-stats/`;
export const COMMUNITY_MANIFEST_KEY = 'community.manifest';
export const COMMUNITY_STATS_KEY_PREFIX = 'community.stats.';
/**
 * One hour, after which the next request asks for the manifest again.
 */
export const MANIFEST_TTL_MS = 3_600_000;
const MANIFEST_LIMIT_MS = 10_000;

/**
 * Refuses fractions, texts and numbers too large to be exact.
 */
const isCount = (value: unknown): value is number => Number.isSafeInteger(value);
const isCountOrNull = (value: unknown) => value === null || isCount(value);

/**
 * Exactly seven fields: item, set, kind of product and four counts. The set and the counts may be
 * null, the item and its kind may not.
 */
function isRow(row: unknown): row is CommunityStatRow {
  if (!Array.isArray(row) || row.length !== 7) return false;
  const [itemId, setId, productType, ...counts] = row as unknown[];
  return isCount(itemId) && isCountOrNull(setId) && isCount(productType) && counts.every(isCountOrNull);
}

/**
 * A wrong version, category or shape refuses the whole file, whereas single bad rows and pairs are
 * dropped and the rest is used. A missing build time becomes empty text.
 */
export function validateCommunityPayload(raw: unknown, category: CategoryId): CommunityStatsPayload | null {
  if (!isObject(raw) || raw.schemaVersion !== 1 || raw.categoryId !== category) return null;
  const { items, sets, builtAt } = raw;
  if (!Array.isArray(items) || !Array.isArray(sets)) return null;
  return {
    schemaVersion: 1,
    categoryId: category,
    builtAt: isText(builtAt) ? builtAt : '',
    items: items.filter(isRow),
    sets: sets.filter(
      (pair): pair is [number, number] => Array.isArray(pair) && pair.length === 2 && pair.every(isCount),
    ),
  };
}

interface KeptManifest {
  fetchedAt: number;
  files: CommunityManifest['files'];
}

/**
 * A category whose entry lacks a path or version label is left out, without costing the others
 * theirs.
 */
function parseManifest(raw: unknown): CommunityManifest['files'] | null {
  if (!isObject(raw) || raw.schemaVersion !== 1 || !isObject(raw.files)) return null;
  const listed = Object.entries(raw.files).flatMap(([category, file]) =>
    isObject(file) && isText(file.path) && isText(file.versionLabel)
      ? [[category, { path: file.path, versionLabel: file.versionLabel }]]
      : [],
  );
  return Object.fromEntries(listed) as CommunityManifest['files'];
}

/**
 * Undefined means that the device's storage hasn't been asked yet, null that there is no manifest
 * at hand.
 */
let kept: KeptManifest | null | undefined;
/**
 * The request under way, shared by callers that come in meanwhile.
 */
let downloading: Promise<KeptManifest | null> | undefined;

/**
 * The files need no closer look here, as parseManifest checked them before they were stored.
 */
const keptManifest = object<KeptManifest>({ fetchedAt: number, files: where(isObject) });

/** Without an answer, the last good manifest is used, however old it is. */
async function downloadManifest(): Promise<KeptManifest | null> {
  try {
    const response = await fetchWithTimeout(`${COMMUNITY_BUCKET_BASE}manifest.json`, {}, MANIFEST_LIMIT_MS);
    // A bad status or an unusable answer leaves kept untouched. Its time isn't renewed either, so
    // an outdated manifest is asked for again at the next call.
    const files = response.ok ? parseManifest(await response.json()) : null;
    if (files) {
      kept = { fetchedAt: Date.now(), files };
      keyValueStore().set(COMMUNITY_MANIFEST_KEY, JSON.stringify(kept));
    }
  } catch {
    // Neither a lost network nor a broken answer is worth a report.
  }
  return kept ?? null;
}

/**
 * Answers from memory or storage within the hour; isFresh skips that and goes to the network.
 */
function currentManifest(isFresh = false): Promise<KeptManifest | null> | KeptManifest {
  if (kept === undefined) kept = readStoredJson(COMMUNITY_MANIFEST_KEY, keptManifest);
  // Below zero without a manifest, and also when the clock was set back since the download. Both
  // lead to a new download, or a time in the future would keep the manifest alive too long.
  const age = kept ? Date.now() - kept.fetchedAt : -1;
  if (!isFresh && kept && age >= 0 && age < MANIFEST_TTL_MS) return kept;
  // Cleared once settled, whatever the outcome, so that a later call can start a new request.
  downloading ??= downloadManifest().finally(() => (downloading = undefined));
  return downloading;
}

/**
 * Throws when no manifest could be had, but gives null when there is one that doesn't list the
 * category.
 */
async function find(category: CategoryId, isFresh?: boolean): Promise<FileReference | null> {
  const manifest = await currentManifest(isFresh);
  if (!manifest) throw new Error('There is no list of the community statistics yet');
  const file = manifest.files[category];
  return file ? { publicUrl: COMMUNITY_BUCKET_BASE + file.path, versionLabel: file.versionLabel } : null;
}

export const communityLocator: IndexFileLocator = {
  locate: (category) => find(category),
  // For a file that wasn't found at its address: the manifest may have been outdated, so it is
  // fetched anew. The same address again, as after a failed download, gives null. Otherwise the
  // new reference is returned, which is null itself if the category is no longer listed.
  async afterMissing(category, url) {
    const relisted = await find(category, true);
    return relisted?.publicUrl === url ? null : { relisted };
  },
};

export const communityStore = createIndexFileStore({
  type: 'community-stats',
  keyPrefix: COMMUNITY_STATS_KEY_PREFIX,
  validate: validateCommunityPayload,
  locator: communityLocator,
});
