// The backend's one secret, made at the first start. Tokens and codes are signed with keys drawn from it.
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { mkdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { writeWhole } from '../writeWhole.ts';

const LENGTH = 32;

export type Purpose = 'access token' | 'refresh token' | 'code' | 'network';

export interface Secrets {
  sign(purpose: Purpose, text: string): string;
  isSigned(purpose: Purpose, text: string, signature: string): boolean;
}

export async function openSecrets(folder: string): Promise<Secrets> {
  const secret = await readOrMakeSecret(folder);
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

async function readOrMakeSecret(folder: string): Promise<Buffer> {
  const path = join(folder, 'signing-key');
  try {
    const kept = await readFile(path);
    // A copy that was cut short leaves an empty file, and what an empty key signs anyone can sign.
    if (kept.length === LENGTH) return kept;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
  }
  await mkdir(folder, { recursive: true });
  const secret = randomBytes(LENGTH);
  await writeWhole(path, secret, { mode: 0o600 });
  return secret;
}
