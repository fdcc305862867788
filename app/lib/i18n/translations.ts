/** All texts but the English ones. The app's first script knows none of their files, and doesn't grow with them. */
import type { Catalogue, TextTree } from './files';

const FILES = import.meta.glob<TextTree>(['../../locales/*/*.json', '!../../locales/en/*.json'], {
  import: 'default',
});

/** Texts that have been fetched before are there at once. */
export async function fetchTranslation(language: string): Promise<Catalogue> {
  const texts = Object.entries(FILES).map(async ([path, fetchFile]) => {
    const [folder, file] = path.split('/').slice(-2);
    return folder === language ? [[file!.replace('.json', ''), await fetchFile()]] : [];
  });
  return Object.fromEntries((await Promise.all(texts)).flat());
}
