// The backend's secret key, created at the first start and shared by all servers of one database. The keys that sign
// tokens and codes are derived from it.
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { mkdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { writeAtomically } from '../writeAtomically.ts';
import type { Database } from './database.ts';

const LENGTH = 32;

type Purpose = 'access token' | 'refresh token' | 'code' | 'network';

export interface Secrets {
  sign(purpose: Purpose, text: string): string;
  isSigned(purpose: Purpose, text: string, signature: string): boolean;
}

export async function openSecrets(folder: string, database?: Database): Promise<Secrets> {
  const secret = database?.isShared ? await shareSecret(folder, database) : await readOrMakeSecret(folder);
  const sign = (purpose: Purpose, text: string) => {
    const key = createHmac('sha256', secret).update(purpose).digest();
    return createHmac('sha256', key).update(text).digest('base64url');
  };
  return {
    sign,
    isSigned(purpose, text, signature) {
      const expected = Buffer.from(sign(purpose, text));
      const given = Buffer.from(signature);
      return given.length === expected.length && timingSafeEqual(given, expected);
    },
  };
}

const pathIn = (folder: string) => join(folder, 'signing-key');

async function readOrMakeSecret(folder: string): Promise<Buffer> {
  const kept = await readSecret(folder);
  if (kept) return kept;
  await mkdir(folder, { recursive: true });
  const secret = randomBytes(LENGTH);
  await writeAtomically(pathIn(folder), secret, { mode: 0o600 });
  return secret;
}

async function readSecret(folder: string): Promise<Buffer | undefined> {
  try {
    const kept = await readFile(pathIn(folder));
    // An interrupted copy of the data folder can leave an empty file. It counts as missing, since anyone could sign
    // with an empty key.
    return kept.length === LENGTH ? kept : undefined;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    return undefined;
  }
}

/**
 * Puts the key into the database for the other servers. The first server uses its own, so that its sessions stay valid.
 */
async function shareSecret(folder: string, database: Database): Promise<Buffer> {
  const own = (await readSecret(folder)) ?? randomBytes(LENGTH);
  const { rows } = await database.transaction(async (transaction) => {
    await transaction.query(
      `insert into private.signing_keys (name, key) values ('backend', $1) on conflict (name) do nothing`,
      [own],
    );
    return transaction.query<{ key: Buffer }>(`select key from private.signing_keys where name = 'backend'`);
  });
  return rows[0]!.key;
}
