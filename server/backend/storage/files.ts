// Stored files on the disk, each under a name of its own making: a path from outside never touches the disk.
import { randomUUID } from 'node:crypto';
import { mkdir, open, readFile, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { Database } from '../database.ts';

export class Files {
  readonly #folder: string;

  private constructor(folder: string) {
    this.#folder = folder;
  }

  static async open(folder: string, database: Database): Promise<Files> {
    await mkdir(folder, { recursive: true });
    const files = new Files(folder);
    const { rows } = await database.query<{ version: string }>('select version from storage.objects');
    // What no row names comes from an upload or a removal that was cut short.
    const known = new Set(rows.map(({ version }) => version));
    const strays = (await readdir(folder)).filter((version) => !known.has(version));
    await Promise.all(strays.map((version) => files.remove(version)));
    return files;
  }

  /** Answers the file's version once all of it is on the disk. */
  async add(bytes: Uint8Array): Promise<string> {
    const version = randomUUID();
    const file = await open(join(this.#folder, version), 'wx');
    try {
      await file.writeFile(bytes);
      await file.sync();
    } catch (error) {
      // On a full disk the half that fitted would take the last of the room.
      await this.remove(version);
      throw error;
    } finally {
      await file.close();
    }
    return version;
  }

  read(version: string): Promise<Uint8Array<ArrayBuffer>> {
    return readFile(join(this.#folder, version));
  }

  remove(version: string): Promise<void> {
    return rm(join(this.#folder, version), { force: true });
  }
}
