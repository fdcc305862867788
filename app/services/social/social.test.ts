/*
 * Runs the social calls against a fake `rpc`, so that the real schemas and error handling decide
 * what comes out. `answered` queues one reply and then starts the call that uses it up, so a reply
 * has to be matched by one call. The first test covers answers that are partly unreadable, the
 * second the line between a refusal and a malformed answer.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import * as social from './index';

/**
 * `vi.mock` is moved above the imports, so the function that it hands out is made in `vi.hoisted`,
 * which is moved up as well.
 */
const rpc = vi.hoisted(() => vi.fn());
vi.mock('@app/lib/supabase', () => ({ supabase: async () => ({ rpc }) }));

const answered = <Answer>(data: unknown, ask: () => Promise<Answer>) => {
  rpc.mockResolvedValueOnce({ data, error: null, status: 200 });
  return ask();
};

const ann = { userId: 'ann', username: 'Ann', avatar: null, viewerFollows: true };

test('lists lose the elements that nothing can be done with, and details that can’t be read are unknown', async () => {
  // The user without an id goes, and so does null. Ben stays, without the username and avatar of
  // the wrong type, and an unknown field such as `badge` passes through.
  const users = [ann, { username: 'nobody' }, null, { userId: 'ben', username: 7, avatar: {}, badge: 'new' }];
  expect(await answered({ users }, social.getBlockedUsers)).toEqual([ann, { userId: 'ben', badge: 'new' }]);

  const event = { id: 1, at: '2026-05-04', kind: 'milestone', user: ann, data: { stepUsd: 100 } };
  // Only the first survives: the second has an unknown kind, the third an id that is text, and the
  // fourth a card without `itemId`.
  const items = [
    event,
    { ...event, kind: 'birthday' },
    { ...event, id: '1' },
    { ...event, kind: 'digest', data: { count: 2, top: [{ itemId: 1 }, {}] } },
  ];
  expect(await answered({ items, next: { at: '2026-05-04', id: '1' } }, social.getFeed)).toEqual({
    items: [event],
    next: null,
  });

  const page = { list: { id: 1 }, ownerId: 'ann', items: [{ quantity: 2 }] };
  expect(await answered(page, () => social.getPublicListItems(1))).toMatchObject({
    list: { name: null, cardCount: 0 },
    // A page without rows would end the list.
    items: [{ itemId: NaN, quantity: 2, condition: null }],
    next: null,
  });
});

test('what the viewer can’t see is told from an answer that can’t be read', async () => {
  const unavailable = { status: 'unavailable', profile: {} };
  expect(await answered(unavailable, () => social.getProfile('ann'))).toMatchObject({
    status: 'unavailable',
  });
  expect(await answered(unavailable, () => social.getTradeMatches('ann'))).toBe('unavailable');
  expect(await answered(unavailable, () => social.followUser('ann'))).toBeUndefined();

  // These fail in different ways: a refusal where the schema has no place for one, no object at
  // all, a missing profile, a missing `sharesWants`, and a number instead of text.
  const unreadable: [unknown, () => Promise<unknown>, string][] = [
    [unavailable, social.getBlockedUsers, 'get_blocked_users'],
    [null, () => social.getProfileLists('ann'), 'get_profile_lists'],
    [{ status: 'ok' }, () => social.getProfileById('ann'), 'get_profile_by_id'],
    [{ user: ann, theyHave: [], theyWant: [] }, () => social.getTradeMatches('ann'), 'get_trade_matches'],
    [5, social.resetPrivateLink, 'reset_private_link'],
  ];
  for (const [data, ask, procedure] of unreadable)
    await expect(answered(data, ask)).rejects.toMatchObject({
      name: 'SocialError',
      kind: 'server',
      message: `${procedure}: malformed answer`,
    });
});
