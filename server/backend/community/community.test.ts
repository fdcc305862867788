// Tests what collectors see of each other against the real procedures: the rights that keep somebody's private data
// from others are in the database.
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { addList, openTestBackend, type TestBackend } from '../testing.ts';

/** Cards 1 to 3 are one set, each from 100 on is one of its own. A card costs a hundred dollars times its number. */
const appraise = async (copies: readonly { itemId: number; customValue: number | null }[]) =>
  copies.map(({ itemId, customValue }) => ({
    usd: customValue ?? itemId * 100,
    set: itemId <= 3 ? { id: 1, cards: 3 } : itemId >= 100 ? { id: itemId, cards: 1 } : null,
  }));

/**
 * Each owner differs from the open one in a single respect that `beforeAll` sets: a private
 * profile, hidden values, or a name and list text hidden by moderators. Viewers differ in their
 * relation to each owner: none, following, following each other, or blocked.
 */
const OWNERS = ['open', 'private', 'hiding', 'moderated'] as const;
const VIEWERS = ['stranger', 'follower', 'friend', 'blocked'] as const;
type Person = { client: SupabaseClient; id: string };

let backend: TestBackend;
/**
 * Empty until `beforeAll` fills it. The tests share these people and some change them for good:
 * open's list turns private, hiding's wishes too, and moderated gets another name. A new test that
 * needs them unchanged belongs before those, or signs in somebody of its own.
 */
const people = {} as Record<(typeof OWNERS)[number] | (typeof VIEWERS)[number], Person>;
const lists: Record<string, { shown: number; secret: number; wishes: number; key: string; linkKey: string }> =
  {};

/**
 * Turns an error into text such as "42501 profile_private", so that a refusal can be compared like
 * any other answer and doesn't end a `Promise.all`.
 */
async function ask(person: Person, procedure: string, parameters: object = {}) {
  const { data, error } = await person.client.rpc(procedure, parameters);
  if (error) return `${error.code} ${error.message}`;
  return data;
}

/**
 * The note and the odd price are markers. No other viewer's answer may contain them, which the
 * tests check by searching its whole text.
 */
const row = (itemId: number, rest = {}) => ({
  item_id: itemId,
  variant: 'n',
  notes: 'SECRET note',
  purchase_price: 7654.25,
  ...rest,
});

async function collect({ client, id }: Person, name: string) {
  const graded = { grade: { company: 'psa', name: 'GEM-MT', number: 10, cert: 'SECRET cert' } };
  // Cards 1 to 3 complete a set and cost 100, 200 and 300 dollars. Card 4 has no set and is worth
  // its custom 4321, so the list comes to 4921.
  const shown = await addList(client, { name: `${name}'s cards` }, [
    ...[1, 2, 3].map((item) => row(item)),
    row(4, { custom_value: 4321, ...graded }),
  ]);
  // Card 9 would add a fifth card and 900 dollars. Figures that leave it out show that a list
  // which isn't public doesn't count.
  const secret = await addList(client, { name: 'SECRET list', is_public: false }, [row(9)]);
  const { data: wishes } = await client.rpc('create_watchlist', { p_name: 'Wishes', p_make_default: true });
  await client
    .from('watchlist')
    .insert({ client_id: crypto.randomUUID(), watchlist_id: wishes.id, item_id: 50 });
  await client.rpc('set_showcase', { p_items: [{ itemId: 1, variant: 'n' }] });
  // The owner reads this key, as it opens a private profile to whoever has it. The watchlist has a
  // key of its own, which `create_watchlist` returned.
  const { data: own } = await client.from('users').select('private_link_key').eq('id', id).single();
  lists[name] = { shown, secret, wishes: wishes.id, key: own!.private_link_key, linkKey: wishes.link_key };
}

beforeAll(async () => {
  backend = await openTestBackend({ appraise });
  for (const name of [...OWNERS, ...VIEWERS]) {
    people[name] = await backend.signedIn(name);
    // Names come before the follows below, because `follow_user` refuses somebody without a
    // username.
    await people[name].client.functions.invoke('set-username', { body: { username: `the-${name}` } });
  }
  // An overlap needs viewers who own what the owners are looking for.
  await addList(people.friend.client, { name: 'Mine' }, [row(50)]);
  // The follows must happen while all four profiles are still open: a private one can't be
  // followed, and `follow_user` would answer with "profile_private".
  for (const name of OWNERS) {
    const owner = people[name];
    await collect(owner, name);
    await ask(people.follower, 'follow_user', { p_user_id: owner.id });
    await ask(people.friend, 'follow_user', { p_user_id: owner.id });
    await ask(owner, 'follow_user', { p_user_id: people.friend.id });
    await ask(owner, 'block_user', { p_user_id: people.blocked.id });
  }
  await people.private.client.from('users').update({ is_private: true }).eq('id', people.private.id);
  await people.hiding.client.from('users').update({ hide_values: true }).eq('id', people.hiding.id);
  const { figures, moderation } = backend.service.community;
  await moderation.hide('username', people.moderated.id);
  await moderation.hide('list_text', String(lists.moderated!.shown));
  // Comes last, so that the figures take in the lists and settings above. The service isn't
  // started before the last test, so until then the tests refresh the figures themselves.
  await figures.refresh();
});
afterAll(() => backend.close());

/**
 * The one answer for a private profile, a block and a wrong key. Comparing with it exactly also
 * checks that nothing in it tells which of them it was.
 */
const UNAVAILABLE = { status: 'unavailable' };

// The flags tell which profiles a viewer may open without a key. Following is enough for the
// private one, since the follow dates from before it turned private.
test.each([
  { viewer: 'stranger', open: true, private: false },
  { viewer: 'follower', open: true, private: true },
  { viewer: 'friend', open: true, private: true },
  { viewer: 'blocked', open: false, private: false },
] as const)('a $viewer finds whom they may find, everywhere', async ({ viewer, ...seen }) => {
  const me = people[viewer];
  for (const owner of ['open', 'private'] as const) {
    const { id } = people[owner];
    const { shown, secret, key } = lists[owner]!;
    // The username was set in small letters, so the capital checks that case doesn't matter.
    const answers = await Promise.all([
      ask(me, 'get_profile', { p_username: `The-${owner}` }),
      ask(me, 'get_profile_by_id', { p_user_id: id }),
      ask(me, 'get_profile_lists', { p_user_id: id }),
      ask(me, 'get_public_list_items', { p_list_id: shown }),
      ask(me, 'get_follow_list', { p_user_id: id, p_kind: 'followers' }),
      ask(me, 'get_watchlist_overlap', { p_user_id: id }),
    ]);
    for (const answer of answers) {
      if (seen[owner]) expect(answer).not.toEqual(UNAVAILABLE);
      else expect(answer).toEqual(UNAVAILABLE);
      // Applies to permitted answers as well: whoever may see a profile still gets no notes,
      // purchase prices, email addresses or link keys.
      expect(JSON.stringify(answer)).not.toMatch(/SECRET|7654\.25|@cards\.example|_key/);
    }
    // The profile's key doesn't open a list that isn't public, not even for a friend.
    expect(await ask(me, 'get_public_list_items', { p_list_id: secret, p_key: key })).toEqual(UNAVAILABLE);
    // With the key even a stranger sees the private profile, but a block outweighs it. The four
    // cards are those of the shown list without card 9, and the completed set is cards 1 to 3.
    const byLink = await ask(me, 'get_profile_by_id', { p_user_id: id, p_key: key });
    if (viewer === 'blocked') expect(byLink).toEqual(UNAVAILABLE);
    else
      expect(byLink).toMatchObject({
        status: 'ok',
        profile: { stats: { cards: 4, unique: 4, setsCompleted: 1 } },
      });
  }
  // As text, an answer can be searched for a name wherever in it the name may stand.
  const found = async (procedure: string, parameters: object) =>
    JSON.stringify(await ask(me, procedure, parameters));
  const searched = await found('search_users', { p_query: '@THE-' });
  expect(searched.includes('the-open')).toBe(seen.open);
  // Search, leaderboard and suggestions leave out a private profile even for its follower and its
  // friend, who may open it directly.
  expect(searched).not.toContain('the-private');
  const board = await found('get_leaderboard', { p_board: 'unique', p_scope: 'global' });
  expect(board.includes('the-open')).toBe(seen.open);
  expect(board).not.toContain('the-private');
  expect(await found('get_suggestions', {})).not.toContain('the-private');
});

test('hidden values are in no answer, and moderated names and pictures in none but the own', async () => {
  const { stranger, friend, hiding, moderated } = people;
  const { shown, wishes } = lists.hiding!;
  // The custom value is looked for as such, the other fields only with a digit after the colon, so
  // that `"valueUsd":null` passes and `"valueUsd":4921` doesn't.
  const money = /4321|unitUsd":\d|stepUsd|valueUsd":\d/;
  // The friend follows this owner, so the feed holds the digest of the cards added in `collect`.
  // Its id is needed to ask for the single cards.
  const event = (
    (await ask(friend, 'get_feed')) as { items: { id: number; kind: string; user: { userId: string } }[] }
  ).items.find(({ kind, user }) => kind === 'digest' && user.userId === hiding.id)!;
  for (const answer of await Promise.all([
    ask(stranger, 'get_profile_by_id', { p_user_id: hiding.id }),
    ask(stranger, 'get_public_list_items', { p_list_id: shown }),
    ask(friend, 'get_watchlist_items', { p_watchlist_id: wishes }),
    ask(friend, 'get_feed_digest', { p_event_id: event.id }),
  ])) {
    // An unavailable answer has no values in it either, and would pass the next check without
    // proving anything.
    expect(answer).not.toEqual(UNAVAILABLE);
    expect(JSON.stringify(answer)).not.toMatch(money);
  }
  // A place on the board of values would give away roughly what the collection is worth, so the
  // owner isn't on it even among friends.
  expect(
    JSON.stringify(await ask(friend, 'get_leaderboard', { p_board: 'value', p_scope: 'friends' })),
  ).not.toContain('the-hiding');
  // Owners still see their own value: 100 + 200 + 300 + 4321 = 4921.
  expect(await ask(hiding, 'get_profile_by_id', { p_user_id: hiding.id })).toMatchObject({
    profile: { stats: { valueUsd: 4921 } },
  });

  const others = JSON.stringify(
    await Promise.all([
      ask(stranger, 'get_profile_by_id', { p_user_id: moderated.id }),
      ask(stranger, 'get_profile_lists', { p_user_id: moderated.id }),
      ask(stranger, 'search_users', { p_query: 'the-moderated' }),
      ask(friend, 'get_feed'),
    ]),
  );
  expect(others).not.toMatch(/the-moderated|moderated's cards/);
  // Only moderators may write the flags that hide a name. A user whose name was hidden gets a visible one by changing
  // it.
  expect(
    await moderated.client.from('users').update({ mod_hide_username: false }).eq('id', moderated.id),
  ).toMatchObject({ error: { code: '42501' } });
  await moderated.client.functions.invoke('set-username', { body: { username: 'well-behaved' } });
  expect(await ask(stranger, 'get_profile', { p_username: 'well-behaved' })).toMatchObject({
    profile: { usernameHidden: false },
  });
});

test('whoever leaves the leaderboard is on it no longer', async () => {
  const { stranger, open } = people;
  const isListed = async () =>
    JSON.stringify(await ask(stranger, 'get_leaderboard', { p_board: 'unique', p_scope: 'global' })).includes(
      'the-open',
    );
  const join = (leaderboard_opt_in: boolean) =>
    open.client.from('users').update({ leaderboard_opt_in }).eq('id', open.id);
  // The figures aren't refreshed between these steps, so leaving and joining must take effect on
  // the stored ones at once.
  expect(await isListed()).toBe(true);
  await join(false);
  expect(await isListed()).toBe(false);
  await join(true);
  expect(await isListed()).toBe(true);
});

test('what moderators have hidden stays hidden when its owner changes it and changes it back', async () => {
  const { client, id } = await backend.signedIn('returning');
  const { moderation } = backend.service.community;
  const rename = (username: string) => client.functions.invoke('set-username', { body: { username } });
  const list = await addList(client, { name: 'Rude words', description: 'Mine' }, []);
  const change = (fields: object) => client.from('collections').update(fields).eq('id', list);
  // The two values point in opposite directions: the first is true when the username is hidden,
  // the second when the list's name can be seen. So `[true, false]` means that both are hidden.
  // The search text lacks its first letter to match "Rude words" as well as "rude words".
  const hidden = async () => [
    (await client.from('users').select('mod_hide_username').single()).data!.mod_hide_username,
    JSON.stringify(await ask(people.stranger, 'get_profile_lists', { p_user_id: id })).includes('ude words'),
  ];
  await rename('rude-name');
  expect(await hidden()).toEqual([false, true]);
  await moderation.hide('username', id);
  await moderation.hide('list_text', String(list));
  // Another description doesn't help while the name that was hidden with it remains.
  await change({ description: 'Another one' });
  expect(await hidden()).toEqual([true, false]);
  await rename('kind-name');
  await change({ name: 'Kind words' });
  expect(await hidden()).toEqual([false, false]);
  // Neither capitals nor a space at the end make it another text, so both are hidden again. A new
  // list with the same name doesn't get round it either, or the second value would be true.
  await rename('Rude-Name');
  await change({ name: 'rude words ' });
  await addList(client, { name: 'Rude words' }, []);
  expect(await hidden()).toEqual([true, false]);
  // A moderator can also show a hidden name again.
  await moderation.hide('username', id, false);
  // The name is left and taken up again, which hid it before. Now it stays visible, so showing it
  // also undid what was remembered about it.
  await rename('kind-name');
  await rename('rude-name');
  expect((await hidden())[0]).toBe(false);
});

test('a list that was hidden for its description is shown again with another one, as is its name', async () => {
  const { client, id } = await backend.signedIn('mending');
  const list = await addList(client, { name: 'My Binder', description: 'Rude words' }, []);
  // Counts the lists that appear under this name, since two of them will bear it.
  const shown = async () => {
    const answer = await ask(people.stranger, 'get_profile_lists', { p_user_id: id });
    return JSON.stringify(answer).match(/My Binder/g)?.length ?? 0;
  };
  // The last argument says which text was the reason. The name disappears along with the
  // description, but isn't itself remembered as hidden.
  await backend.service.community.moderation.hide('list_text', String(list), true, 'description');
  expect(await shown()).toBe(0);
  await addList(client, { name: 'My Binder' }, []);
  // The second list has the same name and is visible at once, while the first remains hidden.
  expect(await shown()).toBe(1);
  const describe = (description: string) => client.from('collections').update({ description }).eq('id', list);
  await describe('Kind words');
  // A new description brings back the first list, so both are counted. The old one in small
  // letters hides it again and leaves the second alone.
  expect(await shown()).toBe(2);
  await describe('rude words');
  expect(await shown()).toBe(1);
});

test('a link opens a private profile until its owner asks for another one', async () => {
  const { stranger } = people;
  const owner = await backend.signedIn('linking');
  await owner.client.from('users').update({ is_private: true }).eq('id', owner.id);
  // `single()` needs exactly one row. It works without a filter because users get no row but their
  // own here.
  const { data: own } = await owner.client.from('users').select('private_link_key').single();
  const look = (p_key: string) => ask(stranger, 'get_profile_by_id', { p_user_id: owner.id, p_key });
  expect(await look(own!.private_link_key)).toMatchObject({ status: 'ok' });
  // A valid key of another owner opens nothing: it counts only for the profile it belongs to.
  expect(await look(lists.open!.key)).toEqual(UNAVAILABLE);
  // Returns the new key, and the old one stops working with the same call.
  const next = (await ask(owner, 'reset_private_link')) as string;
  expect(await look(own!.private_link_key)).toEqual(UNAVAILABLE);
  expect(await look(next)).toMatchObject({ status: 'ok' });
});

test('friends see what somebody wants as long as it is shared, and never what is private', async () => {
  const { friend, hiding } = people;
  const { wishes } = lists.hiding!;
  const change = (table: string, fields: object, id: unknown) =>
    hiding.client.from(table).update(fields).eq('id', id);
  // Asks in four ways for the same thing: the profile's watchlists, the items of one, the trades
  // with this friend, and the summary of all trades. The test expects them to open and close
  // together, so that none gives away what another keeps back.
  const seen = async () => {
    const { watchlists } = (await ask(friend, 'get_profile_watchlists', { p_user_id: hiding.id })) as {
      watchlists: object[];
    };
    const items = await ask(friend, 'get_watchlist_items', { p_watchlist_id: wishes });
    const { theyWant } = (await ask(friend, 'get_trade_matches', { p_friend: hiding.id })) as {
      theyWant: object[];
    };
    const { friends } = (await ask(friend, 'get_trade_summary')) as {
      friends: { user: { userId: string }; theyWant: number }[];
    };
    // A friend who is missing from the summary counts like one with nothing to trade.
    const inSummary = friends.find(({ user }) => user.userId === hiding.id)?.theyWant ?? 0;
    return [
      watchlists.length,
      JSON.stringify(items) !== JSON.stringify(UNAVAILABLE),
      theyWant.length,
      inSummary,
    ];
  };
  // One watchlist, its items, and one match: card 50, which is wished for here and which the
  // friend owns.
  expect(await seen()).toEqual([1, true, 1, 1]);
  await change('users', { share_wants: false }, hiding.id);
  expect(await seen()).toEqual([0, false, 0, 0]);
  // Sharing is turned on again first, so that what follows can only be due to the watchlist itself
  // turning private.
  await change('users', { share_wants: true }, hiding.id);
  await change('watchlists', { is_public: false }, wishes);
  expect(await seen()).toEqual([0, false, 0, 0]);
});

test('whoever is blocked no longer follows, and cannot lift the block', async () => {
  const [owner, fan] = [await backend.signedIn('careful'), await backend.signedIn('fan')];
  await fan.client.functions.invoke('set-username', { body: { username: 'the-fan' } });
  await ask(fan, 'follow_user', { p_user_id: owner.id });
  const seen = () => ask(fan, 'get_profile_by_id', { p_user_id: owner.id });
  expect(await seen()).toMatchObject({ profile: { viewerFollows: true } });
  await ask(owner, 'block_user', { p_user_id: fan.id });
  // Succeeds or fails without effect: a block can be lifted by whoever set it, not by whom it is
  // about.
  await ask(fan, 'unblock_user', { p_user_id: owner.id });
  expect(await seen()).toEqual(UNAVAILABLE);
  await ask(owner, 'unblock_user', { p_user_id: fan.id });
  // The profile opens again but the follow doesn't return, so blocking has removed it rather than
  // suspended it.
  expect(await seen()).toMatchObject({ profile: { viewerFollows: false } });
});

test('a watchlist opens to friends and with its own key, and trades end when a list turns private', async () => {
  const { stranger, follower, friend, open } = people;
  const { shown, wishes, linkKey } = lists.open!;
  const look = (person: Person, p_key?: string) =>
    ask(person, 'get_watchlist_items', { p_watchlist_id: wishes, p_key });
  expect(await look(stranger)).toEqual(UNAVAILABLE);
  // Following in one direction isn't enough for a watchlist, although it is for a private profile.
  expect(await look(follower)).toEqual(UNAVAILABLE);
  expect(await look(stranger, linkKey)).toMatchObject({ access: 'key', items: [{ itemId: 50 }] });
  // As with profiles, a block outweighs the right key.
  expect(await look(people.blocked, linkKey)).toEqual(UNAVAILABLE);
  expect(await look(friend)).toMatchObject({ access: 'mutual' });
  // The friend's card 50 is what open wants. Nothing comes back the other way, as the friend has
  // no wishes yet.
  expect(await ask(friend, 'get_trade_matches', { p_friend: open.id })).toMatchObject({
    theyHave: [],
    theyWant: [{ itemId: 50, variant: 'n' }],
    sharesWants: true,
  });

  // Now the friend wants card 1, which is in open's shown list, so the summary finds one match. It
  // needn't be the default watchlist to count.
  const { data } = await friend.client.rpc('create_watchlist', { p_name: 'Wanted', p_make_default: false });
  await friend.client
    .from('watchlist')
    .insert({ client_id: crypto.randomUUID(), watchlist_id: data.id, item_id: 1 });
  const traders = async () =>
    (
      (await ask(friend, 'get_trade_summary')) as {
        friends: { user: { userId: string }; theyHave: number }[];
      }
    ).friends.find(({ user }) => user.userId === open.id)?.theyHave;
  expect(await traders()).toBe(1);
  // This was the owner's last public list. Without one the profile still opens, but has no figures
  // and no showcase, and what the feed told about its cards is gone too.
  await open.client.from('collections').update({ is_public: false }).eq('id', shown);
  expect(await traders()).toBe(0);
  expect(await ask(stranger, 'get_profile_by_id', { p_user_id: open.id })).toMatchObject({
    profile: { stats: null, showcase: [] },
  });
  expect(JSON.stringify(await ask(friend, 'get_feed'))).not.toContain(open.id);
});

test('a whole collection that comes at once is told in a few words, and keeps nobody else’s from being read', async () => {
  const [reader, early, importer] = [
    await backend.signedIn('reader'),
    await backend.signedIn('early'),
    await backend.signedIn('importer'),
  ];
  await reader.client.functions.invoke('set-username', { body: { username: 'the-reader' } });
  for (const { id } of [early, importer]) await ask(reader, 'follow_user', { p_user_id: id });
  // Added before the large import, so that these events are older and would be the first to be
  // pushed out of the feed.
  await addList(early.client, { name: 'Early' }, [row(5)]);
  // Cards 100 to 1299, each a complete set of its own according to `appraise`. One by one they
  // would make 1200 events for cards and as many for sets.
  const cards = Array.from({ length: 1200 }, (_, index) => row(100 + index));
  await addList(importer.client, { name: 'Everything' }, cards);
  const hidden = await addList(importer.client, { name: 'Hidden' }, cards);
  await backend.service.community.figures.refresh();
  // The first refresh sees this list while it is public, the second after it turned private. What
  // the feed tells in the end must no longer include it.
  await importer.client.from('collections').update({ is_public: false }).eq('id', hidden);
  await backend.service.community.figures.refresh();

  type Event = { id: number; kind: string; user: { userId: string }; data: { itemId: number } };
  const events: Event[] = [];
  // The first page is asked for with null, and each answer holds the cursor for the next until it
  // is null again. Pages of three make sure that there are several.
  let next: object | null = null;
  do {
    const page = (await ask(reader, 'get_feed', { p_cursor: next, p_limit: 3 })) as {
      items: Event[];
      next: object | null;
    };
    // Only the last page may be short.
    expect(page.items.length === 3 || !page.next).toBe(true);
    events.push(...page.items);
    next = page.next;
  } while (next);
  // Events about one card are named by its number, the others by their kind.
  const of = (person: Person) =>
    events.filter(({ user }) => user.userId === person.id).map(({ kind, data }) => data.itemId ?? kind);
  // Of 1200 cards the feed tells the last three singly and puts them all in a digest, and of 1200
  // completed sets it tells two. The numbers come first because `toSorted()` compares the entries
  // as text.
  expect(of(importer).toSorted()).toEqual([
    1297,
    1298,
    1299,
    'digest',
    'milestone',
    'new_list',
    'set_completed',
    'set_completed',
  ]);
  expect(of(early)).toHaveLength(4);

  const digest = events.find(({ kind, user }) => kind === 'digest' && user.userId === importer.id)!;
  const { items } = (await ask(reader, 'get_feed_digest', { p_event_id: digest.id })) as {
    items: { itemId: number }[];
  };
  // The digest still holds all 1200 cards, the latest first, though the feed itself names three.
  expect(items.map(({ itemId }) => itemId)).toEqual(cards.map(({ item_id }) => item_id).reverse());
});

test('a search takes every sign for itself', async () => {
  const { stranger } = people;
  // A space and an @ in front are dropped, and capitals don't matter.
  expect(JSON.stringify(await ask(stranger, 'search_users', { p_query: ' @THE-op' }))).toContain('the-open');
  // In a LIKE pattern `_` and `%` stand for other signs, so "the_open" would find "the-open" and
  // "the%" everybody. Quotes and backslashes must be plain text too. Nothing is left to search for
  // in the last two, which find nobody rather than everyone.
  for (const p_query of ['%', 'the_open', 'the%', "'", '\\', '', '@'])
    expect(await ask(stranger, 'search_users', { p_query }), p_query).toEqual({ users: [] });
});

test('nobody signed in gets an answer, and what is refused is an error', async () => {
  const nobody = { client: backend.client(), id: '' };
  const { stranger, private: hidden, blocked, open } = people;
  // PostgreSQL's code for a missing privilege: without an account the procedure itself is refused,
  // and doesn't answer "unavailable".
  expect(await ask(nobody, 'get_profile_by_id', { p_user_id: open.id })).toContain('42501');
  expect(await ask(nobody, 'search_users', { p_query: 'the' })).toContain('42501');
  expect(await ask(stranger, 'follow_user', { p_user_id: hidden.id })).toBe('42501 profile_private');
  // P0002 means that no data was found. The blocked user gets no hint of the block, while a
  // stranger is told above that a profile is private.
  expect(await ask(blocked, 'follow_user', { p_user_id: open.id })).toContain('P0002');
  // A cursor comes from the client and may hold anything. A date that can't be read is reported as
  // an invalid parameter.
  expect(await ask(stranger, 'get_feed', { p_cursor: { at: 'some day', id: 1 } })).toContain('22023');
  const nameless = await backend.signedIn('nameless');
  expect(await ask(nameless, 'follow_user', { p_user_id: open.id })).toBe('22023 username_required');
});

test('what somebody adds counts a moment later, without anybody asking for it', async () => {
  const { client } = people.stranger;
  const place = async () =>
    (
      (await ask(people.stranger, 'get_leaderboard', { p_board: 'unique', p_scope: 'friends' })) as {
        me: unknown;
      }
    ).me;
  // The stranger has added no cards in any test so far, and therefore has no place yet. This test
  // depends on that.
  expect(await place()).toBeNull();
  // From here on the service refreshes its figures by itself, which is why this test is the last
  // one and doesn't call `refresh()`.
  backend.service.start!();
  await addList(client, { name: 'Mine' }, [row(1), row(2)]);
  await expect.poll(place).toMatchObject({ metric: 2 });
  await addList(client, { name: 'More' }, [row(3)]);
  // The second list shows that the figures follow each change, and weren't just worked out once at
  // the start.
  await expect.poll(place).toMatchObject({ metric: 3 });
});
