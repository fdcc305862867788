/*
 * Checks which of 'blocking', 'background' and 'none' linkMode picks for a session, a profile and
 * the circumstances of the start or sign-in. Each row of the table changes a common base, a known
 * account without an older one, only where its case differs. The test then builds both objects and
 * compares the one result.
 */
import type { Session } from '@supabase/supabase-js';
import { expect, test } from 'vitest';
import type { AccountProfile } from '@app/services/profile';
import { linkMode } from './linkMode';

/**
 * All times fall on one day in UTC, so differences can be read off: 12:10 is 10 minutes after the
 * creation at 12:00 and expects 'blocking', 12:25 is 25 minutes after it and expects 'background'.
 */
const at = (time: string) => `2026-12-24T${time}Z`;
const minutes = (time: string) => Date.parse(at(time));

test.each<[string, Partial<AccountProfile>, string, Parameters<typeof linkMode>[2], string]>([
  ['a new account', { legacy_checked_at: null }, 'email', { interactive: true, owed: false }, 'blocking'],
  [
    'a linked account at a start',
    { legacy_checked_at: null, firebase_uid: 'old', v3_migration_status: 'migrated' },
    'email',
    { interactive: false, owed: false },
    'background',
  ],
  ['a known account at a start', {}, 'email', { interactive: false, owed: false }, 'none'],
  ['a known account at a sign-in', {}, 'email', { interactive: true, owed: false }, 'background'],
  ['an owed link', {}, 'email', { interactive: false, owed: true }, 'blocking'],
  [
    'a Google account of 10 minutes',
    {},
    'google',
    { interactive: true, owed: false, now: minutes('12:10:00') },
    'blocking',
  ],
  [
    'a Google account of 25 minutes',
    {},
    'google',
    { interactive: true, owed: false, now: minutes('12:25:00') },
    'background',
  ],
  [
    'a way to sign in that came later',
    { legacy_checked_at: at('11:00:00') },
    'google',
    { interactive: true, owed: false, now: minutes('20:00:00') },
    'blocking',
  ],
  [
    'an older address that Google has now proved',
    { firebase_uid: 'old', legacy_email_verified: false },
    'google',
    { interactive: true, owed: false },
    'blocking',
  ],
  ['a linked account', { firebase_uid: 'old' }, 'google', { interactive: true, owed: false }, 'none'],
])('%s', (_, known, provider, circumstances, expected) => {
  // The two spellings of the address differ only in their capital letter.
  const identity_data = { email: 'Ann@cards.example', email_verified: true };
  const session = {
    user: {
      email: 'ann@cards.example',
      identities: [{ provider, created_at: at('12:00:00'), identity_data }],
    },
  } as unknown as Session;
  // The row's own fields are spread last and so win over the defaults. With legacy_checked_at at
  // 11:00, the check lies before the identity's creation at 12:00; by default it comes one minute
  // after.
  const profile = {
    created_at: at('12:00:00'),
    legacy_checked_at: at('12:01:00'),
    firebase_uid: null,
    legacy_email_verified: null,
    v3_migration_status: null,
    ...known,
  };
  expect(linkMode(session, profile, circumstances)).toBe(expected);
});
