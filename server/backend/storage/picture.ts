// Reads a picture's type and size from its first bytes, as browsers do, who ignore what its sender calls it.

export interface PictureHead {
  type: string;
  width: number;
  height: number;
}

/** Returns nothing for what is no picture of a kind that users upload. */
export function readHead(bytes: Uint8Array): PictureHead | undefined {
  const data = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const format = FORMATS.find(({ begins }) => begins.test(data.toString('latin1', 0, 16)));
  try {
    const size = format?.size(data);
    return format && size && { type: format.type, width: size[0], height: size[1] };
  } catch (error) {
    // The file ends within its head.
    if (error instanceof RangeError) return undefined;
    throw error;
  }
}

type Size = [width: number, height: number];

const FORMATS: { type: string; begins: RegExp; size(data: Buffer): Size | undefined }[] = [
  {
    type: 'image/png',
    begins: /^\x89PNG.{8}IHDR/s,
    size: (data) => [data.readUInt32BE(16), data.readUInt32BE(20)],
  },
  { type: 'image/jpeg', begins: /^\xff\xd8/, size: sizeOfJpeg },
  { type: 'image/gif', begins: /^GIF8[79]a/, size: sizeOfGif },
  {
    type: 'image/webp',
    begins: /^RIFF....WEBPVP8X/s,
    size: (data) => [data.readUIntLE(24, 3) + 1, data.readUIntLE(27, 3) + 1],
  },
  {
    type: 'image/webp',
    begins: /^RIFF....WEBPVP8L/s,
    size: (data) => [(data.readUInt32LE(21) & 0x3fff) + 1, ((data.readUInt32LE(21) >> 14) & 0x3fff) + 1],
  },
  {
    type: 'image/webp',
    begins: /^RIFF....WEBPVP8 /s,
    size: (data) => [data.readUInt16LE(26) & 0x3fff, data.readUInt16LE(28) & 0x3fff],
  },
];

/** Goes from marker to marker up to the one that begins the picture itself. */
function sizeOfJpeg(data: Buffer): Size | undefined {
  for (let at = 2; (at = data.indexOf(0xff, at)) > 0;) {
    while (data.readUInt8(at) === 0xff) at++;
    const marker = data.readUInt8(at++);
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (isFrame) return [data.readUInt16BE(at + 5), data.readUInt16BE(at + 3)];
    // Those without a length and a content of their own.
    const isAlone = marker <= 1 || (marker >= 0xd0 && marker <= 0xd8);
    if (!isAlone) at += data.readUInt16BE(at);
  }
  return undefined;
}

/** The first frame may be larger than the size in the head, and browsers then show all of it. */
function sizeOfGif(data: Buffer): Size | undefined {
  const colours = data.readUInt8(10);
  let at = 13 + (colours & 0x80 ? 3 << ((colours & 7) + 1) : 0);
  while (data.readUInt8(at) === 0x21) {
    at += 2;
    while (data.readUInt8(at)) at += data.readUInt8(at) + 1;
    at++;
  }
  if (data.readUInt8(at) !== 0x2c) return undefined;
  const end = (offset: number, length: number) =>
    data.readUInt16LE(at + offset) + data.readUInt16LE(at + length);
  return [Math.max(data.readUInt16LE(6), end(1, 5)), Math.max(data.readUInt16LE(8), end(3, 7))];
}
