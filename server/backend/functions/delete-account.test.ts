/*
 * Gives two users the same kinds of belongings, deletes one of them and looks for what is left. It
 * checks the session and the picture through the public interface, and then searches the rows of
 * the database for texts that belong to the leaver. The stayer shows that the deletion goes no
 * further, and that the search does find rows.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { addList, callFunction, openTestBackend, photo, type TestBackend } from '../testing.ts';

/** The content of a picture, as the database shows it. */
const PICTURE = new TextEncoder().encode('portrait of the leaver');
/**
 * The bytes are searched for as hexadecimal text, because that is how they appear in a row written
 * as text.
 */
const PICTURE_IN_ROWS = Buffer.from(PICTURE).toString('hex');

let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend()));
afterAll(() => backend.close());

test('a deleted account leaves no row, no picture and no session, and nobody else loses anything', async () => {
  const [{ client, id }, other] = [await backend.signedIn('leaver'), await backend.signedIn('stayer')];
  const older = {
    lists: [{ name: 'Binder of long ago', cards: [{ name: 'Card', quantity: 1 }] }],
    wishlist: [],
  };
  // The older account has to exist under the same address before the link is asked for. The name
  // of its list is searched for at the end.
  await backend.service.olderAccounts.add('leaver@cards.example', 'from long ago', true, older);
  expect(await callFunction(client, 'link-legacy')).toMatchObject({ status: 'linked' });
  for (const user of [{ client, id }, other]) {
    // Only the leaver's picture has the known bytes, so a row that contains them can't be the
    // stayer's.
    const content = photo(user === other ? undefined : PICTURE);
    const path = `${user.id}/1.png`;
    await user.client.storage.from('avatars').upload(path, content, { contentType: 'image/png' });
    await user.client
      .from('users')
      .update({ image: `avatars/${path}` })
      .eq('id', user.id);
    await addList(user.client, { name: 'Trades' }, [{ item_id: 1 }]);
    await user.client.rpc('register_push_token', {
      ...{ p_token: `token of ${user.id}`, p_platform: null, p_app_version: null, p_device_model: null },
      ...{ p_os_version: null, p_locale: null, p_timezone: null, p_language: null, p_social: true },
    });
  }

  expect((await backend.client().functions.invoke('delete-account', { body: {} })).error).toBeTruthy();
  expect((await client.functions.invoke('delete-account', { body: {} })).error).toBeNull();
  // The client still holds its token here, so it is the server that no longer knows the user.
  expect((await client.auth.getUser()).error?.code).toBe('user_not_found');
  const pictureOf = (userId: string) =>
    backend.service.handle(
      new Request(`http://backend.test/storage/v1/object/public/avatars/${userId}/1.png`),
    );
  expect([(await pictureOf(id)).status, (await pictureOf(other.id)).status]).toEqual([400, 200]);
  // The counts come in the order of the texts. The first belongs to the stayer; without it, three
  // zeros could also come from a search that finds nothing at all.
  const [kept, ...left] = await backend.rowsNaming(other.id, id, 'Binder of long ago', PICTURE_IN_ROWS);
  expect(left).toEqual([0, 0, 0]);
  expect(kept).toBeGreaterThan(6);
});
