/*
 * Drives a whole test backend through the Supabase client, and with raw requests where the client
 * couldn't send such input. Two signed-in users, ann and bob, show what an owner may do and what
 * is closed to others. All tests share the backend and its stored data, and one of them reopens it
 * midway, so the later ones run against the restarted backend.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { KEY, openTestBackend, photo, type TestBackend } from './testing.ts';

let backend: TestBackend;
let ann: { client: SupabaseClient; id: string };
let bob: { client: SupabaseClient; id: string };
beforeAll(async () => {
  backend = await openTestBackend();
  [ann, bob] = await Promise.all([backend.signedIn('ann'), backend.signedIn('bob')]);
});
afterAll(() => backend.close());

const PICTURE = photo();
/**
 * Valid JSON of only 20,000 characters, but nested 10,000 levels deep, so it is refused for its
 * depth and not for its size.
 */
const NESTED = '['.repeat(10_000) + ']'.repeat(10_000);
const JPEG = { contentType: 'image/jpeg' };

test('each user has a profile, and changes only what the app may change', async () => {
  const profile = (await ann.client.from('users').select()).data;
  // The query has no filter and the array has to match in length, so bob's row must not show up in
  // it.
  expect(profile).toMatchObject([
    { id: ann.id, username: null, review_opted_out: false, legacy_checked_at: null },
  ]);
  // Aims at ann's row whoever asks.
  const change = (who: SupabaseClient, values: object) =>
    who.from('users').update(values).eq('id', ann.id).select('id');
  expect((await change(ann.client, { currency: 'EUR', review_opted_out: true })).data).toEqual([
    { id: ann.id },
  ]);
  // Somebody else's row is invisible rather than forbidden: the update succeeds and changes
  // nothing. A column that the app may not change gives a 403 even to the owner.
  expect((await change(bob.client, { currency: 'USD' })).data).toEqual([]);
  expect((await change(ann.client, { firebase_uid: 'somebody' })).status).toBe(403);
  expect((await ann.client.from('users').select('currency')).data).toEqual([{ currency: 'EUR' }]);
});

test('uploaded pictures are public, kept as they are, and removed by their owner alone', async () => {
  const avatars = ann.client.storage.from('avatars');
  const path = `${ann.id}/1.jpg`;
  expect((await avatars.upload(path, PICTURE.buffer, JPEG)).data).toMatchObject({
    path,
    fullPath: `avatars/${path}`,
  });
  // Asks without key or token, as any visitor could, and returns the bytes so that a replaced
  // picture would be noticed.
  const show = async () => {
    const answer = await backend.service.handle(new Request(avatars.getPublicUrl(path).data.publicUrl));
    return [answer.status, answer.headers.get('content-type'), new Uint8Array(await answer.arrayBuffer())];
  };
  const shown = [200, 'image/jpeg', PICTURE];
  expect(await show()).toEqual(shown);

  // Differs from PICTURE, so that an overwrite would show in the comparison below.
  const other = photo(new Uint8Array([4]));
  expect((await avatars.upload(path, other, JPEG)).error).toMatchObject({ statusCode: '409' });
  // Asking to overwrite doesn't help even the owner: a changed picture needs a new path.
  expect((await avatars.upload(path, other, { ...JPEG, upsert: true })).error).toMatchObject({
    statusCode: '403',
  });
  // One client is signed in as somebody else, the other isn't signed in at all.
  for (const client of [bob.client, backend.client()]) {
    const theirs = client.storage.from('avatars');
    expect((await theirs.upload(`${ann.id}/2.jpg`, other, JPEG)).error).toMatchObject({ statusCode: '403' });
    // Removing a foreign file reports no error, only an empty list, so the picture is fetched
    // again below to prove that it is still there.
    expect((await theirs.remove([path])).data).toEqual([]);
  }
  expect(await show()).toEqual(shown);
  expect((await avatars.remove([path])).data).toHaveLength(1);
  expect((await show())[0]).toBe(400);
});

// The last path begins with ann's own folder, and leaves it only through its encoded slashes, so
// comparing the beginning of the text wouldn't be enough.
test.each([
  ['a type that the bucket does not take', 'avatars', '1.html', 3, { contentType: 'text/html' }, '415'],
  ['a file over the size limit', 'avatars', '1.jpg', 5 * 1024 * 1024 + 1, JPEG, '413'],
  ['a bucket that is not there', 'secrets', '1.jpg', 3, JPEG, '404'],
  ['a path out of the own folder', 'avatars', '..%2Fother%2F1.jpg', 3, JPEG, '400'],
])('refuses to store %s', async (_, bucket, name, size, options, statusCode) => {
  const upload = ann.client.storage.from(bucket).upload(`${ann.id}/${name}`, new Uint8Array(size), options);
  expect((await upload).error).toMatchObject({ statusCode });
});

test('a small file that is a huge picture is refused, whatever it is called', async () => {
  // Just eleven bytes, far below the size limit of the bucket, so the 413 must come from the
  // dimensions that they declare. The type sent along is a wrong one on purpose.
  const huge = new Uint8Array([0xff, 0xd8, 0xff, 0xc0, 0, 11, 8, 0x3e, 0x80, 0x3e, 0x80]);
  const upload = ann.client.storage
    .from('avatars')
    .upload(`${ann.id}/1.webp`, huge, { contentType: 'image/webp' });
  expect((await upload).error).toMatchObject({ statusCode: '413' });
});

test('a picture can be sent as a form', async () => {
  const images = ann.client.storage.from('list-images');
  const path = `${ann.id}/form.png`;
  // The client sends a Blob as a form, unlike the plain bytes in the other tests.
  await images.upload(path, new Blob([PICTURE], { type: 'image/png' }));
  const answer = await backend.service.handle(new Request(images.getPublicUrl(path).data.publicUrl));
  // Name and blob both claim PNG, so this type can't have been taken from the sender. The lifetime
  // below is the client's default, which travels as a field of the form.
  expect(answer.headers.get('content-type')).toBe('image/jpeg');
  expect(answer.headers.get('cache-control')).toBe('max-age=3600');
});

test('accounts, sessions, rows and files outlast a restart', async () => {
  const path = `${bob.id}/kept.jpg`;
  const images = bob.client.storage.from('list-images');
  await images.upload(path, PICTURE, JPEG);
  await bob.client.from('users').update({ currency: 'CHF' }).eq('id', bob.id);
  // The clients stay the same, so their tokens from before the restart have to be valid
  // afterwards.
  await backend.reopen();
  expect((await bob.client.from('users').select('id, currency')).data).toEqual([
    { id: bob.id, currency: 'CHF' },
  ]);
  // Checks the refresh token too; the query above needed only the access token.
  expect((await bob.client.auth.refreshSession()).data.user?.id).toBe(bob.id);
  const answer = await backend.service.handle(new Request(images.getPublicUrl(path).data.publicUrl));
  expect(new Uint8Array(await answer.arrayBuffer())).toEqual(PICTURE);
});

// The doubled backslash leaves the escape in the JSON text, so the null character appears only
// after parsing. PostgreSQL can't store it in a text, and the refusal has to be a 400 rather than
// a failure of the server.
test.each([
  ['GET', 'storage/v1/object/public/avatars/%00', undefined],
  ['DELETE', 'storage/v1/object/avatars', '{"prefixes": ["\\u0000"]}'],
  ['DELETE', 'storage/v1/object/avatars', '{"prefixes": [{"toString": 1}]}'],
  ['POST', 'storage/v1/object/avatars/1.jpg', 'no form'],
  ['POST', 'functions/v1/legacy-password-reset', '{"email": "\\u0000"}'],
  ['POST', 'functions/v1/exchange-firebase-session', `{"firebaseIdToken": ${NESTED}}`],
  ['POST', 'rest/v1/rpc/report_tool_sessions', `{"p_rows": ${NESTED}}`],
  ['POST', 'auth/v1/token?grant_type=id_token', 'null'],
  ['POST', 'auth/v1/verify', '{"email": "\\u0000", "token": "1", "type": "signup"}'],
])('%s %s with what nobody can store is refused', async (method, path, body) => {
  // All cases share these headers. For the body "no form" they announce a form that can't be
  // parsed.
  const headers = { apikey: KEY, 'content-type': 'multipart/form-data; boundary=a' };
  const request = new Request(`http://backend.test/${path}`, { method, headers, body });
  expect((await backend.service.handle(request)).status).toBe(400);
});

test('a request brings a thousand cards with all their copies, but not so much that all others wait', async () => {
  const { data } = await ann.client.from('collections').insert({ name: 'Binder' }).select('id').single();
  // Every row has a client_id of its own, so the rows count as separate copies although the card
  // is the same.
  const upsert = (count: number) =>
    ann.client.rpc('upsert_collection_items', {
      p_collection_id: data!.id,
      p_rows: Array.from({ length: count }, () => ({
        client_id: crypto.randomUUID(),
        item_id: 1,
        quantity: 1,
      })),
    });
  expect((await upsert(10_000)).data).toHaveLength(10_000);
  // A single row above the limit refuses the whole request.
  expect(await upsert(10_001)).toMatchObject({ status: 413 });
});

test('answers nothing without the key, and an unknown function as such', async () => {
  const ask = async (path: string, apikey: string) =>
    (await backend.service.handle(new Request(`http://backend.test/${path}`, { headers: { apikey } })))
      .status;
  expect(await ask('rest/v1/users', 'wrong')).toBe(401);
  expect(await ask('functions/v1/missing', KEY)).toBe(404);
  // Every object inherits a property of this name, so a plain lookup would find a function to
  // call.
  expect(await ask('functions/v1/constructor', KEY)).toBe(404);
});

test('of what strangers send no more is read than they can have to say', async () => {
  let read = 0;
  // Sends a body that never ends, so an answer arrives at all only if the backend stops reading by
  // itself.
  const endless = (headers: Record<string, string>) => {
    const pull = (stream: ReadableStreamDefaultController) => {
      read += 1 << 16;
      stream.enqueue(new Uint8Array(1 << 16));
    };
    // With a mark of 0 nothing is produced in advance, so `read` counts only what the backend
    // really asked for.
    const body = new ReadableStream({ pull }, { highWaterMark: 0 });
    return backend.service.handle(
      new Request(`http://backend.test/storage/v1/object/avatars/1.jpg`, {
        method: 'POST',
        headers: { 'content-type': 'image/jpeg', ...headers },
        body,
        duplex: 'half',
      } as RequestInit),
    );
  };
  // The elements are evaluated in order, so `read` is looked at after the answer. Without the key
  // not a single byte may be taken.
  expect([(await endless({})).status, read]).toEqual([401, 0]);
  expect((await endless({ apikey: KEY })).status).toBe(413);
  // An expired token is reported as such even for a request that is too large, since the app refreshes the token only
  // then.
  const expired = await endless({ apikey: KEY, authorization: 'Bearer of.an.old' });
  expect(await expired.json()).toMatchObject({ statusCode: '403', error: 'Unauthorized' });
  // The total of all three requests: fewer than 16 chunks of 64 KiB.
  expect(read).toBeLessThan(1 << 20);
});
