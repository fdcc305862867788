import { expect, test } from 'vitest';
import { CannotStart, parseSettings, SETTINGS } from './settings.js';

test('every default passes its own check, and an empty setting is an absent one', () => {
  const defaults = Object.fromEntries(
    Object.entries(SETTINGS).map(([name, setting]) => [name, setting.default]),
  );
  expect(parseSettings(defaults)).toEqual(defaults);
  expect(parseSettings({ PORT: '', VARNELLE_TODAY: ' ', PATH: '/bin' })).toEqual(defaults);
});

test.each([
  ['VARNELLE_TODYA', '2026-12-24'],
  ['PORT', '65536'],
  ['PORT', '80 81'],
  ['VARNELLE_TODAY', '2026-02-30'],
  ['VARNELLE_BACKEND_URL', 'https://backend.example/'],
  ['VARNELLE_CARDS_URL', 'javascript:alert(1)'],
  ['VARNELLE_CARDS_KEY', 'sb_publishable_short'],
  ['VARNELLE_CERTIFICATE', 'alone.pem'],
  ['DATABASE_URL', 'mysql://user:password@localhost/cards'],
])('%s=%s is refused in a sentence that names it', (name, value) => {
  const parse = () => parseSettings({ [name]: value });
  expect(parse).toThrow(CannotStart);
  expect(parse).toThrow(name);
  expect(parse).not.toThrow('user:password@localhost');
});
