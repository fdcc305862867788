/*
 * Compares the import step of installing a category with bare SQL that copies the same tables.
 * Both run in one page with its data on disk. In each round the catalog is deleted and installed
 * anew, then plain() fills a fresh database of its own.
 */
import { median, withPageOnDisk, type Row } from './row';

const ROUNDS = 3;

export const row: Row = {
  name: 'Installing 30,000 cards with their prices',
  against: 'the same SQL alone',
  unit: 'ms',
  good: 1.35,
  async measure(bench) {
    const rounds = await withPageOnDisk(bench, (page) =>
      page.evaluate(async (count) => {
        await (await platform<typeof import('@platform/keyValue')>('keyValue')).loadKeyValues();
        const { deleteDatabase, openDatabase } = await platform<typeof import('@platform/sqlite')>('sqlite');
        const { download } = await platform<typeof import('@platform/files')>('files');
        const { bootstrapCategory } = await catalog<typeof import('@app/lib/catalog/bootstrap')>('bootstrap');
        const { onBootstrapTiming } =
          await catalog<typeof import('@app/lib/catalog/bootstrap/timing')>('bootstrap/timing');
        const { getFileUrl } = await catalog<typeof import('@app/lib/catalog/dataManifest')>('dataManifest');
        const { deleteCatalogDb, getWriterDb } = await catalog<typeof import('@app/lib/catalog/db')>('db');
        const { SCHEMA_SQL } = await catalog<typeof import('@app/lib/catalog/db/schema')>('db/schema');

        let installed = 0;
        // The import time arrives through this callback and stays in the variable until the round
        // reads it. Downloading isn't part of the baseline either, as its clock starts later.
        onBootstrapTiming(({ importMs }) => (installed = importMs));

        async function plain() {
          const file = 'cache/plain.sqlite';
          await download(getFileUrl(3, 'catalog')!.publicUrl, file);
          await deleteDatabase('plain.db');
          const database = await openDatabase('plain.db');
          // A negative cache size counts KiB, so this is 64 MiB. With recursive triggers on, rows
          // that a REPLACE removes fire delete triggers too.
          await database.script(`PRAGMA cache_size = -65536; PRAGMA recursive_triggers = ON; ${SCHEMA_SQL}`);
          const start = performance.now();
          await database.attach({ file }, 'src');
          // SELECT * matches columns by position, so each table must have the same column order in
          // the file and in the schema.
          const copies = [
            'categories',
            'sets',
            'items',
            'variant_types',
            'values_summary',
            'values_variants',
          ].map((table) => `INSERT OR REPLACE INTO main.${table} SELECT * FROM src.${table};`);
          // One transaction for all six tables, since otherwise each statement would be committed
          // by itself and the baseline would be slower.
          await database.script(`BEGIN; ${copies.join('')} COMMIT`);
          await database.detach('src');
          const took = performance.now() - start;
          await database.close();
          return took;
        }

        const rounds: { measured: number; against: number }[] = [];
        for (let round = 0; round < count; round++) {
          await deleteCatalogDb();
          await getWriterDb();
          await bootstrapCategory(3, { force: true });
          // The import time is read before plain() starts, as the fields are evaluated in order.
          rounds.push({ measured: installed, against: await plain() });
        }
        return rounds;
      }, ROUNDS),
    );
    return {
      measured: median(rounds.map(({ measured }) => measured)),
      against: median(rounds.map(({ against }) => against)),
    };
  },
};
