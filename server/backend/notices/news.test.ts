// Tests that news of friends reach devices that have the app open, as often as the user's settings allow.
import { afterAll, beforeAll, expect, test } from 'vitest';
import { addList, openTestBackend, type TestBackend } from '../testing.ts';

let backend: TestBackend;
beforeAll(async () => {
  backend = await openTestBackend({
    // Values every copy at 500 dollars, so that an added card is worth a notice.
    appraise: async (copies) => copies.map(() => ({ usd: 500, set: null })),
  });
});
afterAll(() => backend.close());

/**
 * Returns a signed-in user with a registered push token and a listener on it. The texts arrive in
 * heard later, when the delivery polls the database, so tests have to wait for them.
 */
async function collector(name: string, zone: string) {
  const person = await backend.signedIn(name);
  await person.client.functions.invoke('set-username', { body: { username: `the-${name}` } });
  const token = `token of ${person.id}`;
  const { error } = await person.client.rpc('register_push_token', {
    ...{ p_token: token, p_platform: null, p_app_version: null, p_device_model: null },
    ...{ p_os_version: null, p_locale: null, p_timezone: zone, p_language: null, p_social: true },
  });
  if (error) throw error;
  const heard: string[] = [];
  const stop = backend.service.notices.listen(token, ({ notification }) => heard.push(notification.body));
  return { ...person, heard, stop };
}

test('a listener hears of followers, highlights, trades and the week, each once, and not what they switched off', async () => {
  // Ann's time zone doesn't exist, which counts as no Sunday evening: she gets no weekly summary,
  // and the news of others must not fail because of it.
  const [ann, ben] = [await collector('ann', 'Nowhere/Nothing'), await collector('ben', 'Europe/Berlin')];
  await ann.client.from('users').update({ notify_highlights: false }).eq('id', ann.id);
  await ann.client.rpc('follow_user', { p_user_id: ben.id });
  await ben.client.rpc('follow_user', { p_user_id: ann.id });
  const { data: wishes } = await ben.client.rpc('create_watchlist', {
    p_name: 'Wishes',
    p_make_default: true,
  });
  // Ben wishes for the item that ann's list gets below.
  await ben.client
    .from('watchlist')
    .insert({ client_id: crypto.randomUUID(), watchlist_id: wishes.id, item_id: 7 });
  for (const { client } of [ann, ben])
    await addList(client, { name: 'Mine' }, [{ item_id: 7, variant: 'n' }]);
  // Awaits the figures, so that the news don't depend on when the refresh in the background
  // happens.
  await backend.service.community.figures.refresh();

  // A Sunday, 19:30 in Berlin, which is past the 18:00 from which summaries are sent.
  const sundayEvening = new Date('2026-12-27T18:30:00Z');
  // The second round must add nothing: the exact lists below would show a repeated notice.
  for (let times = 0; times < 2; times++) await backend.service.notices.noteNews(sundayEvening);
  await expect
    .poll(() => ben.heard.toSorted())
    .toEqual([
      '@the-ann added a high-value card.',
      '@the-ann follows you now.',
      'Cards added this week by collectors you follow: 1.',
      'You and @the-ann could trade.',
    ]);
  // Ben added a high-value card too, but ann has switched highlights off.
  await expect
    .poll(() => ann.heard.toSorted())
    .toEqual(['@the-ben follows you now.', 'You and @the-ben could trade.']);
  for (const { stop } of [ann, ben]) stop();
});

test('a name that moderators have hidden is in no notice', async () => {
  const [reader, rude] = [await collector('reader', 'UTC'), await collector('rude', 'UTC')];
  await rude.client.rpc('follow_user', { p_user_id: reader.id });
  // Hides the name after the follow, but before the news are gathered below; the notice still
  // comes, with a general word in place of the name.
  await backend.service.community.moderation.hide('username', rude.id);
  await backend.service.notices.noteNews();
  await expect.poll(() => reader.heard).toEqual(['A collector follows you now.']);
  for (const { stop } of [reader, rude]) stop();
});
