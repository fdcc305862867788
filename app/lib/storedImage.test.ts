/*
 * Checks which stored values `resolveStoredImageUrl` turns into an address and which it refuses
 * with null, comparing exact strings.
 */
import { expect, test, vi } from 'vitest';
import { resolveStoredImageUrl } from './storedImage';

const BASE = 'https://backend.example';

// The cases pass their own base as the second argument, so the mocked setting takes no part in the
// results.
vi.mock('@app/config/backend', () => ({ SUPABASE_URL: '' }));

const STORE = `${BASE}/storage/v1/object/public/`;

// Extensions may have one to eight characters, so `ninechars` with its nine is refused, as is a
// second dot.
test.each([
  [' avatars/u-1/17.jpg ', `${STORE}avatars/u-1/17.jpg`],
  [`${STORE}list-images/u-1/17.png`, `${STORE}list-images/u-1/17.png`],
  ['https://lh3.googleusercontent.com/a/photo=s96', 'https://lh3.googleusercontent.com/a/photo=s96'],
  ['https://scontent.xx.fbcdn.net', 'https://scontent.xx.fbcdn.net'],
  ['https://graph.facebook.com:8080/me', null],
  ['https://lh3.googleusercontent.com.evil.example/a', null],
  ['https://elsewhere.example/a.jpg', null],
  [`${STORE}avatars/../secret.jpg`, null],
  ['avatars/u-1/a.b.jpg', null],
  ['avatars/u-1/a.ninechars', null],
  ['  ', null],
  [null, null],
])('%s leads to %s', (stored, address) => expect(resolveStoredImageUrl(stored, BASE)).toBe(address));
