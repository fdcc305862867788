/*
 * Turns an untyped JSON document into a `DataManifest`, from the document down to its categories
 * and their files. A wrong format rejects the whole, whereas an unusable category or file becomes
 * null, which `flatMap` drops without harm to its neighbours. The store reads its saved copy
 * through the same parser, so the result must keep the field names of the input.
 */
import {
  FILE_SCHEMA_VERSIONS,
  type ChangeRange,
  type DataManifest,
  type ManifestCategory,
  type ManifestFileEntry,
  type ManifestFileType,
} from '@formats/cardData';
import { fallback, fieldsOf, filledText, numberOrNull, type Fields } from '@app/utils/validation';
import { normalizeLanguageList } from '../languages';
import { toEpochMs } from '../service/timestamps';

const text = fallback(filledText, null);
/**
 * Returns the text as it came, not the parsed number: '2026-12-24 10:00:00+00' keeps its form, and
 * 'soon' becomes null.
 */
const time = (value: unknown) => (toEpochMs(text(value)) === null ? null : text(value));

/** Parses the manifest and leaves out what can't be used. Null for a document that is no manifest. */
export function parseManifestDocument(document: unknown): DataManifest | null {
  const { format, categories, ...rest } = fieldsOf(document);
  if (format !== 1 || !Array.isArray(categories)) return null;
  return {
    format,
    generatedAt: String(rest.generatedAt ?? ''),
    deltaBaseUrl: text(rest.deltaBaseUrl),
    watermarkLagSeconds: numberOrNull(rest.watermarkLagSeconds) ?? 120,
    repairSince: time(rest.repairSince),
    categories: categories.flatMap((each) => parseCategory(fieldsOf(each)) ?? []),
  };
}

function parseCategory(category: Fields): ManifestCategory | null {
  const categoryId = numberOrNull(category.categoryId);
  if (categoryId === null || !Array.isArray(category.files)) return null;
  return {
    categoryId,
    categoryName: String(category.categoryName ?? ''),
    catalog: parseRange(fieldsOf(category.catalog)),
    values: parseRange(fieldsOf(category.values)),
    files: category.files.flatMap((each) => parseFile(fieldsOf(each)) ?? []),
    // An absent field says nothing; null says that there are no languages to choose from.
    ...('languages' in category && { languages: normalizeLanguageList(category.languages) }),
  };
}

const parseRange = ({ watermark, deltaFloor }: Fields): ChangeRange => ({
  watermark: time(watermark),
  deltaFloor: time(deltaFloor),
});

function parseFile(file: Fields): ManifestFileEntry | null {
  const fileType = text(file.fileType);
  const schemaVersion = numberOrNull(file.schemaVersion);
  const versionLabel = text(file.versionLabel);
  const publicUrl = text(file.publicUrl);
  const builtAt = time(file.builtAt);
  if (!isFileType(fileType) || schemaVersion === null || !versionLabel || !publicUrl || !builtAt) return null;
  // Just a literal false clears `generated`; 0 or an absent field leaves it true, so that doubtful
  // input never demands an app update. `sourceMaxUpdatedAt` may still be unreadable as a time
  // here, which `completeUpTo` checks.
  return {
    fileType,
    schemaVersion,
    generated: file.generated !== false,
    versionLabel,
    publicUrl,
    byteSize: numberOrNull(file.byteSize),
    builtAt,
    sourceMaxUpdatedAt: text(file.sourceMaxUpdatedAt),
    meta: typeof file.meta === 'object' ? file.meta : null,
  };
}

/**
 * `in` would also accept inherited names such as 'toString'.
 */
const isFileType = (type: string | null): type is ManifestFileType =>
  type !== null && Object.hasOwn(FILE_SCHEMA_VERSIONS, type);
