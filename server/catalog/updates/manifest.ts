/** The manifest, which tells the app which files it can download and up to when changes are published. */
import { CATEGORY_IDS, FILE_SCHEMA_VERSIONS, type CategoryId, type DataManifest } from '@formats/cardData';
import type { Corrections } from '../corrections.ts';
import { DAY, momentText, type Moment } from '../moments.ts';
import { CATEGORY_NAMES } from './categories.ts';
import type { Downloads, ListedFile } from './downloads.ts';
import { catalogueWatermark, valuesWatermark } from './feed.ts';

/** A device that has not updated for longer than this downloads a whole file instead of single changes. */
const CATALOGUE_REACH = 60 * DAY;
const VALUES_REACH = 30 * DAY;

const LANGUAGES: Partial<Record<CategoryId, string[]>> = {
  3: ['en', 'fr', 'de', 'it', 'es', 'pt', 'nl', 'pl', 'ru'],
  85: ['ja', 'ko', 'zh-TW', 'th', 'id'],
};

/** `files` and `deltas` are the base addresses of downloads and updates. */
export function dataManifest(
  at: { files: string; deltas: string },
  downloads: Downloads,
  corrections: Corrections,
  now: Moment,
): DataManifest {
  return {
    format: 1,
    generatedAt: momentText(now),
    deltaBaseUrl: at.deltas,
    watermarkLagSeconds: 60,
    repairSince: null,
    categories: CATEGORY_IDS.map((categoryId) => {
      const files = downloads.files(categoryId);
      // Changes always reach back to the oldest file that is offered: otherwise a device that has just installed it
      // would be told to install it again.
      const floor = (earliest: Moment, ...held: (Moment | undefined)[]) =>
        momentText(Math.min(earliest, ...held.filter((moment) => moment !== undefined)));
      const served = (wanted: ListedFile['type']) =>
        files
          .filter(({ type }) => type === wanted)
          .flatMap((file) => (file.replaced ? [file, file.replaced] : [file]));
      const [catalogues, values] = [served('catalog'), served('values')];
      return {
        categoryId,
        categoryName: CATEGORY_NAMES[categoryId],
        catalog: {
          watermark: momentText(catalogueWatermark(now, downloads.edition, corrections)),
          deltaFloor: floor(
            Math.max(downloads.edition, now - CATALOGUE_REACH),
            ...catalogues.map(({ upTo }) => upTo),
          ),
        },
        values: {
          watermark: momentText(valuesWatermark(now, corrections)),
          deltaFloor: floor(
            now - VALUES_REACH,
            ...catalogues.map(({ valuesUpTo }) => valuesUpTo),
            ...values.map(({ upTo }) => upTo),
          ),
        },
        files: files.map((file) => ({
          fileType: file.type,
          schemaVersion: FILE_SCHEMA_VERSIONS[file.type],
          generated: true,
          versionLabel: file.label,
          publicUrl: `${at.files}/${file.name}`,
          byteSize: file.bytes ?? null,
          builtAt: momentText(file.built),
          sourceMaxUpdatedAt: momentText(file.upTo),
          meta: file.valuesUpTo === undefined ? null : { lastValuesUpdatedAt: momentText(file.valuesUpTo) },
        })),
        ...(LANGUAGES[categoryId] && { languages: LANGUAGES[categoryId] }),
      };
    }),
  };
}
