// Reads an uploaded file from its request, and checks it against the bucket's rules.
import { readHead } from './picture.ts';
import { Refusal } from './refusal.ts';

interface Upload {
  bytes: Uint8Array;
  cacheControl: string;
}

export interface Bucket {
  id: string;
  public: boolean;
  file_size_limit: number | null;
  allowed_mime_types: string[] | null;
}

/**
 * A browser needs four bytes for each pixel that it shows, however small the file is. The app sends pictures of 600 by
 * 600.
 */
const MOST_PIXELS = 4_000_000;

/** A file comes as a part of a form, or as the whole body. */
export async function readUpload(request: Request): Promise<Upload> {
  const type = request.headers.get('content-type') ?? '';
  if (!type.startsWith('multipart/form-data')) {
    const bytes = new Uint8Array(await request.arrayBuffer());
    return { bytes, cacheControl: cacheControl(request.headers.get('cache-control')) };
  }
  const form = await request.formData().catch(() => {
    throw new Refusal(400, 'InvalidRequest', 'The form can not be read');
  });
  const file = [...form.values()].find((part) => typeof part !== 'string');
  if (!file) throw new Refusal(400, 'InvalidRequest', 'The form holds no file');
  const bytes = new Uint8Array(await file.arrayBuffer());
  return { bytes, cacheControl: cacheControl(`max-age=${form.get('cacheControl')}`) };
}

/** Returns the type of the file, which is a picture. */
export function checkUpload({ file_size_limit, allowed_mime_types }: Bucket, bytes: Uint8Array): string {
  if (file_size_limit !== null && bytes.length > file_size_limit) {
    throw new Refusal(413, 'Payload too large', 'The object exceeded the maximum allowed size');
  }
  const picture = readHead(bytes);
  if (!picture || !allowed_mime_types?.includes(picture.type)) {
    throw new Refusal(415, 'invalid_mime_type', 'The object is no picture of a supported type');
  }
  if (picture.width * picture.height > MOST_PIXELS) {
    throw new Refusal(413, 'Payload too large', 'The picture has too many pixels');
  }
  return picture.type;
}

/** Accepts only a plain max-age, since the text becomes a header of every later answer. */
const cacheControl = (asked: string | null) =>
  asked && /^max-age=\d{1,9}$/.test(asked) ? asked : 'no-cache';
