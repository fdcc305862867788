import { isMissingObjectResponse } from '../dataManifest';
import { deleteFile, downloadToFile, readText } from './transport';

type TextAnswer =
  | { text: string }
  | { text: null; status: number; /** The service no longer has it there. */ missing: boolean };

/** Downloads a large text by way of a temporary file at this path. Throws when there is no answer. */
export async function downloadText(
  url: string,
  path: string,
  onProgress?: (written: number, total: number | null) => void,
): Promise<TextAnswer> {
  try {
    const { status } = await downloadToFile(url, path, onProgress);
    if (status >= 200 && status <= 299) return { text: await readText(path) };
    const body = (await readText(path, 300).catch(() => '')) || null;
    return { text: null, status, missing: isMissingObjectResponse(status, body) };
  } finally {
    await deleteFile(path);
  }
}
