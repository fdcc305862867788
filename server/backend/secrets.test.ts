/*
 * Opens the secrets of one temporary folder again and again, as restarts of a server would, and
 * checks which signatures outlast that and what becomes of a damaged key file.
 */
import { mkdtemp, rm, stat, truncate } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { openSecrets } from './secrets.ts';

test('the secret is made once, for its owner only, and signs each purpose apart', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'varnelle-secrets-'));
  const signature = (await openSecrets(folder)).sign('code', '123456');
  const secrets = await openSecrets(folder);
  expect(secrets.isSigned('code', '123456', signature)).toBe(true);
  expect(secrets.isSigned('code', '123457', signature)).toBe(false);
  expect(secrets.isSigned('refresh token', '123456', signature)).toBe(false);
  // The mask leaves only the permission bits, as `mode` also holds the file's type.
  expect((await stat(join(folder, 'signing-key'))).mode & 0o777).toBe(0o600);

  // A truncated key file must be replaced, since anyone could sign with an empty key.
  await truncate(join(folder, 'signing-key'));
  const unlike = (await openSecrets(folder)).sign('code', '123456');
  await truncate(join(folder, 'signing-key'));
  // Both openings found an empty file, so each must have made a random key of its own.
  expect((await openSecrets(folder)).isSigned('code', '123456', unlike)).toBe(false);
  await rm(folder, { recursive: true });
});
