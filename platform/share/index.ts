/**
 * The share sheet: drawn in the page, since many browsers have none of their own. It offers what works from a page and
 * always opens, whatever the device can or can't do.
 */
import { element, icon, showDialog } from '@platform/dialog';
import styles from './sheet.css?inline';
import { waysToShare, wholeText, type SharedFile, type SharedText, type Way } from './ways';
import { ENGLISH, type ShareWords } from './words';

export type { SharedFile, SharedText, ShareWords };

const FILE = 'M14 3H7a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V8zM14 3v5h5';

/** Milliseconds to read that it is done before the sheet goes. */
const READING_TIME = 900;

/**
 * Opens the share sheet. Resolves with "shared" if any of its options was used, however the sheet was closed
 * afterwards.
 */
export async function share(
  what: SharedText | SharedFile,
  translated: Partial<ShareWords> = {},
): Promise<'shared' | 'dismissed'> {
  const words = { ...ENGLISH, ...translated };
  let answer: 'shared' | 'dismissed' = 'dismissed';

  const draw = (close: () => void) => {
    const status = element('p', { className: 'status', role: 'status' });
    const take = async (way: Way) => {
      status.textContent = '';
      try {
        if (!(await way.run())) return;
        answer = 'shared';
        status.textContent = way.done ?? '';
        setTimeout(close, way.done ? READING_TIME : 0);
      } catch {
        status.textContent = words.failed;
      }
    };
    const ways = waysToShare(what, words).map((way) =>
      element('button', { onclick: () => void take(way) }, icon(way.icon), way.label),
    );
    return [
      element('h2', {}, words.title),
      'file' in what
        ? element('div', { className: 'preview' }, icon(FILE), element('p', {}, what.file.name))
        : element('div', { className: 'preview' }, element('p', {}, wholeText(what))),
      element('div', { className: 'ways' }, ...ways),
      status,
      element('button', { onclick: close }, words.close),
    ];
  };

  await showDialog({ label: words.title, styles, draw });
  return answer;
}
