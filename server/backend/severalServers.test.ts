// Several servers on one PostgreSQL database, each with a folder of its own.
import { execFileSync } from 'node:child_process';
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Client } from 'pg';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { findPostgres } from '../../scripts/postgres.mjs';
import { openDatabase } from './database.ts';
import type { Backend } from './index.ts';
import { openSecrets } from './secrets.ts';
import { clientOf, openTestBackend, photo, type TestBackend } from './testing.ts';

/**
 * Skips these tests when the setup provides no PostgreSQL server.
 */
const onPostgres = test.runIf(inject('postgres'));
/**
 * Longer than two of the 256 KiB pieces in which pictures are read from the database. The pattern
 * repeats every 251 bytes, which doesn't divide the size of a piece, so a piece in the wrong place
 * would be noticed.
 */
const PICTURE = photo(Uint8Array.from({ length: 600_000 }, (_, index) => index % 251));

let backend: TestBackend;
let folder: string;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-servers-'));
  backend = await openTestBackend();
});
afterAll(async () => {
  await backend.close();
  await rm(folder, { recursive: true });
});

/**
 * Signs in a new user and stores the picture under their id. The token and the address let a test
 * try the same session and picture at another server.
 */
async function upload(name: string) {
  const { client, id } = await backend.signedIn(name);
  const path = `${id}/1.png`;
  const images = client.storage.from('list-images');
  expect((await images.upload(path, PICTURE, { contentType: 'image/png' })).error).toBeNull();
  const { session } = (await client.auth.getSession()).data;
  return { token: session!.access_token, images, path, address: images.getPublicUrl(path).data.publicUrl };
}

/**
 * Gives false for a refused request, so that one comparison covers both the answer and its bytes.
 */
const show = async (server: Backend, address: string) => {
  const answer = await server.handle(new Request(address));
  return answer.ok && new Uint8Array(await answer.arrayBuffer());
};

onPostgres('a session and a picture of one server are good at all others', async () => {
  const { token, images, path, address } = await upload('ann');
  // Each gets an empty folder, so the key and the picture can only reach it through the database.
  const others = await Promise.all(['a', 'b'].map((name) => backend.openAnother(join(folder, name))));
  for (const other of others) {
    const client = clientOf((request) => other.handle(request), token);
    expect((await client.from('users').select('id')).data).toHaveLength(1);
    expect(await show(other, address)).toEqual(PICTURE);
  }
  // Removed through the first server, the picture must be gone at the others, too.
  await images.remove([path]);
  expect(await show(others[0]!, address)).toBe(false);
  await Promise.all(others.map((other) => other.close()));
});

onPostgres('a dump brings sessions and pictures to an empty database', async () => {
  const { token, address } = await upload('cleo');
  // The restored server is asked with a larger number below and must still answer with this one.
  const since = await backend.service.publishedSince(1, 1_798_434_657_123_456);
  expect(since).toBe(1_798_434_657_123_456);
  // Replaces only the database's name; the server and the login stay the same.
  const url = String(new URL('/restored', backend.url));
  const operator = new Client(inject('postgres'));
  await operator.connect();
  await operator.query('create database restored owner keeper');
  const dump = join(folder, 'dump');
  // The path of the dump always comes last: `pg_dump` takes it as the value of `--file`,
  // `pg_restore` as the file to read.
  const run = (program: string, ...options: string[]) =>
    execFileSync(join(findPostgres()!, program), [...options, dump], { stdio: 'pipe' });
  run('pg_dump', backend.url!, '--format=custom', '--file');
  // By default `pg_restore` carries on after an error. Here the first one ends it, and
  // `execFileSync` throws.
  run('pg_restore', '--exit-on-error', '--dbname', url);

  const server = await backend.openAnother(join(folder, 'elsewhere'), url);
  const client = clientOf((request) => server.handle(request), token);
  expect((await client.from('users').select('id')).data).toHaveLength(1);
  expect(await show(server, address)).toEqual(PICTURE);
  // Or every phone would download the whole catalogue again.
  expect(await server.publishedSince(1, 2_000_000_000_000_000)).toBe(since);
  // Postgres refuses to drop a database that still has connections, so the server closes first.
  await server.close();
  await operator.query('drop database restored');
  await operator.end();
});

onPostgres('the key and the pictures that a server kept in its folder are taken over', async () => {
  const { address } = await upload('ben');
  const own = join(folder, 'older');
  // Moves the files into the folder, as if this server had used the database alone until now.
  const database = await openDatabase({ folder: '', url: backend.url }, () => {});
  // Takes only the bytes out. The rows in `storage.objects` stay, and by them the server
  // recognises the files in its folder as worth moving.
  const { rows } = await database.query<{ version: string; bytes: Buffer }>(
    'delete from storage.contents returning *',
  );
  await mkdir(join(own, database.files), { recursive: true });
  for (const { version, bytes } of rows) await writeFile(join(own, database.files, version), bytes);
  // Otherwise the key already in the database would win over the one in the folder.
  await database.query('delete from private.signing_keys');
  await database.close();
  // Opened without a database, the secrets create the key file in this folder. The signature is
  // kept to recognise that key later.
  const signature = (await openSecrets(own)).sign('code', '123456');
  const key = await readFile(join(own, 'signing-key'));

  const server = await backend.openAnother(own);
  expect(await show(server, address)).toEqual(PICTURE);
  // No copy may stay in the folder, or a removed picture would still be there.
  expect(await readdir(join(own, database.files))).toEqual([]);
  await server.close();
  const shared = await openDatabase({ folder: '', url: backend.url }, () => {});
  // This folder has no key, so the signature can only be valid if the older server's key is now in
  // the database.
  const secrets = await openSecrets(join(folder, 'new'), shared);
  expect([secrets.isSigned('code', '123456', signature), key.length]).toEqual([true, 32]);
  await shared.close();
});
