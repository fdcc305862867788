/** Why an install failed: what the user is told, whether it will pass by itself, and whether the makers should hear. */
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import { i18n } from '@app/lib/i18n';
import { isNetworkFailure } from '@app/lib/supabase';
import type { CategoryId } from '@formats/cardData';
import { SqliteError } from '@platform/sqlite';
import { StorageFullError } from '@platform/storage';
import { isCatalogCorruption } from '../db';

/** "persistent" won't go away by itself, "transient" is to be expected now and then. */
type Lasting = 'persistent' | 'transient' | 'unknown';

const FAULTS = {
  schemaMismatch: ['screens:download.errors.schemaMismatch', 'persistent'],
  network: ['screens:download.errors.network', 'transient'],
  noSnapshot: ['screens:download.errors.noSnapshot', 'unknown'],
  downloadFailed: ['screens:download.errors.downloadFailed', 'transient'],
  emptyFile: ['screens:download.errors.emptyFile', 'transient'],
  snapshotUnavailable: ['screens:download.errors.snapshotUnavailable', 'persistent'],
  notSqlite: ['screens:download.errors.notSqlite', 'persistent'],
} as const satisfies Record<string, readonly [text: string, Lasting]>;

/** A failure that the install itself found; its message is for the user. */
export class BootstrapError extends Error {
  override name = 'BootstrapError';

  constructor(
    message: string,
    readonly lasting: Lasting,
    /** The address at which the service no longer has the file. */
    readonly missingObjectUrl?: string,
  ) {
    super(message);
  }
}

export function fault(name: keyof typeof FAULTS, category: CategoryId): BootstrapError {
  const [text, lasting] = FAULTS[name];
  const region = i18n.t(`screens:download.region.${CATEGORY_REGION[category]}`);
  return new BootstrapError(i18n.t(text, { region }), lasting);
}

/** The service answered with this status; `missingUrl` says that the file is gone from there. */
export function httpFault(status: number, missingUrl?: string): BootstrapError {
  const passing = status === 429 || status >= 500;
  const refused = status >= 400 && !passing && missingUrl === undefined;
  const lasting = passing ? 'transient' : refused ? 'persistent' : 'unknown';
  return new BootstrapError(i18n.t('screens:download.errors.httpFailed', { status }), lasting, missingUrl);
}

export const isPersistentBootstrapFailure = (error: unknown): boolean =>
  error instanceof BootstrapError
    ? error.lasting === 'persistent'
    : error instanceof StorageFullError || isCatalogCorruption(error);

export function shouldRecordBootstrapFailure(error: unknown): boolean {
  if (isPersistentBootstrapFailure(error) || error instanceof SqliteError) return true;
  return error instanceof BootstrapError ? error.lasting !== 'transient' : !isNetworkFailure(error);
}

export function bootstrapErrorMessage(error: unknown): string {
  if (error instanceof BootstrapError) return error.message;
  if (error instanceof StorageFullError) return i18n.t('screens:download.errors.noSpace');
  if (isNetworkFailure(error)) return i18n.t('screens:download.errors.network');
  if (isCatalogCorruption(error)) return i18n.t('screens:download.errors.notSqlite');
  return i18n.t('screens:download.errors.generic');
}

export const bootstrapErrorKind = (error: unknown): 'storage' | 'other' =>
  error instanceof StorageFullError ? 'storage' : 'other';
