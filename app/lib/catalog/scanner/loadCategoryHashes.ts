/*
 * Reads the stored hash text of a category, parses it and checks its hashing parameters, and
 * reports each outcome as a `kind`, so that bad content does not throw. It downloads nothing: a
 * broken file only loses its label, which makes `refreshHashIfNeeded` fetch it again.
 */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId } from '@formats/cardData';
import { loadLargeTexts } from '@platform/keyValue';
import { clearHashLabel, readHashJson } from './hashSnapshotStorage';
import { hashParamsMatch, paramsMismatch, parseHashSnapshotJson, type HashEntry } from './loadHashSnapshot';

export type HashLoadResult =
  | { kind: 'ok'; cards: HashEntry[]; count: number }
  | { kind: 'missing' }
  /** The file was made for another way of hashing. */
  | { kind: 'params' }
  | { kind: 'error'; error: unknown };

/**
 * Kept for as long as the module lives. The message names category and ratios, so a different
 * mismatch is still recorded.
 */
const recordedMismatches = new Set<string>();

/** The stored hashes of a category, for the scanner. */
export async function loadCategoryHashes(category: CategoryId): Promise<HashLoadResult> {
  await loadLargeTexts();
  const text = readHashJson(category);
  if (!text) return { kind: 'missing' };
  try {
    const snapshot = parseHashSnapshotJson(text, category);
    if (hashParamsMatch(snapshot)) return { kind: 'ok', cards: snapshot.cards, count: snapshot.count };
    const mismatch = paramsMismatch(snapshot);
    if (!recordedMismatches.has(mismatch)) recordErrorOnce(new Error(mismatch));
    recordedMismatches.add(mismatch);
    // The label stays, so the same version is not downloaded again.
    return { kind: 'params' };
  } catch (error) {
    recordErrorOnce(error);
    clearHashLabel(category);
    return { kind: 'error', error };
  }
}
