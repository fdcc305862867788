// Stores the bytes of uploaded files. Each gets a random name, so that a path from a request never reaches the disk.
import { randomUUID } from 'node:crypto';
import { mkdir, open, readFile, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import type { Database } from '../database.ts';
import { Refusal } from './refusal.ts';

export interface Files {
  /** Stores a file; resolves with its version, which is its name here, once all of it is on the disk. */
  add(bytes: Uint8Array): Promise<string>;
  /** Returns a stream, so that a slow reader doesn't keep a whole file in memory. */
  read(version: string): Promise<ReadableStream<Uint8Array>>;
  remove(version: string): Promise<void>;
}

/**
 * Stores files in the folder, or in the database when several servers share it. In that case the folder's files are
 * moved into the database.
 */
export async function openFiles(folder: string, database: Database): Promise<Files> {
  const { rows } = await database.query<{ version: string }>('select version from storage.objects');
  const known = new Set(rows.map(({ version }) => version));
  const inFolder = filesInFolder(folder);
  if (!database.isShared) await mkdir(folder, { recursive: true });
  for (const version of await readdir(folder).catch(() => [])) {
    if (database.isShared && known.has(version)) {
      await storeInDatabase(database, version, await readFile(join(folder, version)));
    }
    // Files without a row are left from an interrupted upload or removal.
    if (database.isShared || !known.has(version)) await inFolder.remove(version);
  }
  return database.isShared ? filesInDatabase(database) : inFolder;
}

const filesInFolder = (folder: string): Files => ({
  async add(bytes) {
    const version = randomUUID();
    const file = await open(join(folder, version), 'wx');
    try {
      await file.writeFile(bytes);
      await file.sync();
    } catch (error) {
      // Removes the incomplete file, which would take up the last free space of a full disk.
      await this.remove(version);
      throw error;
    } finally {
      await file.close();
    }
    return version;
  },

  async read(version) {
    const file = await open(join(folder, version));
    return Readable.toWeb(file.createReadStream()) as ReadableStream<Uint8Array>;
  },

  remove: (version) => rm(join(folder, version), { force: true }),
});

const PIECE = 256 << 10;

async function filesInDatabase(database: Database): Promise<Files> {
  // Deletes files that no row refers to, but only old ones: another server may be in the middle of an upload.
  await database.query(`delete from storage.contents where added_at < now() - interval '1 day'
    and version not in (select version from storage.objects)`);
  const readPiece = async (version: string, at: number) => {
    const { rows } = await database.query<{ piece: Buffer }>(
      'select substring(bytes from $2 for $3) as piece from storage.contents where version = $1',
      [version, at + 1, PIECE],
    );
    if (!rows[0]) throw new Refusal(404, 'not_found', 'Object not found');
    return rows[0].piece;
  };
  return {
    async add(bytes) {
      const version = randomUUID();
      await storeInDatabase(database, version, bytes);
      return version;
    },

    async read(version) {
      let piece = await readPiece(version, 0);
      let at = 0;
      return new ReadableStream(
        {
          async pull(stream) {
            if (at > 0) piece = await readPiece(version, at);
            at += PIECE;
            if (piece.length) stream.enqueue(new Uint8Array(piece));
            if (piece.length < PIECE) stream.close();
          },
        },
        { highWaterMark: 0 },
      );
    },

    async remove(version) {
      await database.query('delete from storage.contents where version = $1', [version]);
    },
  };
}

const storeInDatabase = (database: Database, version: string, bytes: Uint8Array) =>
  database.query(
    'insert into storage.contents (version, bytes) values ($1, $2) on conflict (version) do nothing',
    [version, bytes],
  );
