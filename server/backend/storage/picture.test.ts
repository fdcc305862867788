/*
 * Feeds `readHead` pictures encoded by a canvas and some written by hand, all 30 by 20, and then
 * beginnings of files from which no size can be read.
 */
import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { readHead } from './picture.ts';

const canvas = createCanvas(30, 20);
canvas.getContext('2d').fillRect(3, 4, 5, 6);

test.each([
  ['image/png', canvas.encodeSync('png')],
  ['image/jpeg', canvas.encodeSync('jpeg')],
  ['image/webp', canvas.encodeSync('webp', 80)],
  ['image/webp', canvas.encodeSync('webp', 100)],
  ['image/gif', canvas.encodeSync('gif')],
  // What comes first may hold a smaller picture, such as a preview.
  ['image/jpeg', Buffer.from('ffd8ffe10008ffc0000100ffffc4000200ffc0000b080014001e01', 'hex')],
  // A frame that is larger than the animation.
  [
    'image/gif',
    Buffer.from(
      `${Buffer.from('GIF89a').toString('hex')}0100010080000000000000000021f90100002c0a000a0014000a00`,
      'hex',
    ),
  ],
])('the size of %s is found (%#)', (type, bytes) => {
  // The GIF written by hand claims 1 by 1, but its frame of 20 by 10 starts at 10, 10 and so
  // reaches 30 by 20.
  expect(readHead(bytes)).toEqual({ type, width: 30, height: 20 });
});

test('what is no picture, or cut off in its head, has no size', () => {
  const files = [
    '',
    '<svg>',
    'BM picture',
    'GIF89a',
    '\x89PNG\r\n\x1a\n....IHDR',
    '\xff\xd8\xff\xe0',
    '\xff\xd8\xff\xc0\0',
  ];
  // In latin1 each character becomes one byte; UTF-8 would turn \x89 into two.
  for (const file of files) expect(readHead(Buffer.from(file, 'latin1'))).toBeUndefined();
});
