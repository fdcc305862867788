import {
  FILE_SCHEMA_VERSIONS,
  type ChangeRange,
  type DataManifest,
  type ManifestCategory,
  type ManifestFileEntry,
  type ManifestFileType,
} from '@formats/cardData';
import { normalizeLanguageList } from '../languages';
import { toEpochMs } from '../service/timestamps';

type Members = Record<string, unknown>;

const members = (value: unknown): Members =>
  typeof value === 'object' && value !== null ? (value as Members) : {};
const text = (value: unknown) => (typeof value === 'string' && value ? value : null);
const time = (value: unknown) => (toEpochMs(text(value)) === null ? null : text(value));
const number = (value: unknown) => (typeof value === 'number' ? value : null);

/** Parses the manifest and leaves out what can't be used. Null for a document that is no manifest. */
export function parseManifestDocument(document: unknown): DataManifest | null {
  const { format, categories, ...rest } = members(document);
  if (format !== 1 || !Array.isArray(categories)) return null;
  return {
    format,
    generatedAt: String(rest.generatedAt ?? ''),
    deltaBaseUrl: text(rest.deltaBaseUrl),
    watermarkLagSeconds: number(rest.watermarkLagSeconds) ?? 120,
    repairSince: time(rest.repairSince),
    categories: categories.flatMap((each) => parseCategory(members(each)) ?? []),
  };
}

function parseCategory(category: Members): ManifestCategory | null {
  const categoryId = number(category.categoryId);
  if (categoryId === null || !Array.isArray(category.files)) return null;
  return {
    categoryId,
    categoryName: String(category.categoryName ?? ''),
    catalog: parseRange(members(category.catalog)),
    values: parseRange(members(category.values)),
    files: category.files.flatMap((each) => parseFile(members(each)) ?? []),
    // An absent field says nothing; null says that there are no languages to choose from.
    ...('languages' in category && { languages: normalizeLanguageList(category.languages) }),
  };
}

const parseRange = ({ watermark, deltaFloor }: Members): ChangeRange => ({
  watermark: time(watermark),
  deltaFloor: time(deltaFloor),
});

function parseFile(file: Members): ManifestFileEntry | null {
  const fileType = text(file.fileType);
  const schemaVersion = number(file.schemaVersion);
  const versionLabel = text(file.versionLabel);
  const publicUrl = text(file.publicUrl);
  const builtAt = time(file.builtAt);
  if (!isFileType(fileType) || schemaVersion === null || !versionLabel || !publicUrl || !builtAt) return null;
  return {
    fileType,
    schemaVersion,
    generated: file.generated !== false,
    versionLabel,
    publicUrl,
    byteSize: number(file.byteSize),
    builtAt,
    sourceMaxUpdatedAt: text(file.sourceMaxUpdatedAt),
    meta: typeof file.meta === 'object' ? file.meta : null,
  };
}

const isFileType = (type: string | null): type is ManifestFileType =>
  type !== null && Object.hasOwn(FILE_SCHEMA_VERSIONS, type);
