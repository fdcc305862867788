import { expect, test } from 'vitest';
import { appAddress } from './address';

const PHONE = 'http://localhost:4000/phone/';

test.each([
  ['', '/'],
  ['?open=%2Fcard%2F1%3Fk%3D2%26l%3D3', '/card/1?k=2&l=3'],
  ['?open=/set/7&other=/card/1', '/set/7'],
  ['?open=card/1', '/'],
  ['?open=https://elsewhere.example/', '/'],
  ['?open=//elsewhere.example/', '/'],
  ['?open=/%5Celsewhere.example/', '/'],
  ['?open=/%09/elsewhere.example/', '/'],
  ['?open=javascript:alert(1)', '/'],
  ['?open=//', '/'],
])('the phone opened with "%s" shows %s of its own origin', (query, path) => {
  expect(appAddress(PHONE + query)).toBe(`http://localhost:4000${path}`);
});
