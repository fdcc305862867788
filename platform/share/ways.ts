/** The ways to share a text or a file from a page. */
import { writeToClipboard } from '@platform/clipboard';
import { openAddress } from '@platform/openAddress';
import type { ShareWords } from './words';

export interface SharedText {
  text: string;
  /** Added to the text unless it is part of it. */
  address?: string;
  /** The subject line, if the text is sent as a mail. */
  subject?: string;
}

export interface SharedFile {
  file: File;
}

export interface Way {
  label: string;
  icon: string;
  /** A confirmation, for options whose effect isn't visible. */
  done?: string;
  /** Returns false when the user has cancelled. */
  run: () => Promise<boolean> | boolean;
}

const COPY =
  'M9 9h10a1 1 0 0 1 1 1v10a1 1 0 0 1-1 1H9a1 1 0 0 1-1-1V10a1 1 0 0 1 1-1zM16 9V4a1 1 0 0 0-1-1H5a1 1 0 0 0-1 1v10a1 1 0 0 0 1 1h3';
const MAIL = 'M4 5h16a1 1 0 0 1 1 1v12a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V6a1 1 0 0 1 1-1zM3.5 6.5 12 13l8.5-6.5';
const SAVE = 'M12 4v11M7 10.5 12 15.5l5-5M5 20h14';
const MORE = 'M12 15V3M7.5 7 12 3l4.5 4M7 11H5v10h14V11h-2';

export const wholeText = ({ text, address }: SharedText): string =>
  !address || text.includes(address) ? text : `${text}\n${address}`;

export function waysToShare(what: SharedText | SharedFile, words: ShareWords): Way[] {
  if ('file' in what) {
    const { file } = what;
    const save = { label: words.save, icon: SAVE, done: words.saved, run: () => saveFile(file) };
    return [save, ...otherApps({ files: [file] }, words)];
  }
  const text = wholeText(what);
  const copy = async () => {
    await writeToClipboard(text);
    return true;
  };
  const mail = () => {
    openAddress(`mailto:?subject=${encodeURIComponent(what.subject ?? '')}&body=${encodeURIComponent(text)}`);
    return true;
  };
  return [
    { label: words.copy, icon: COPY, done: words.copied, run: copy },
    { label: words.mail, icon: MAIL, run: mail },
    ...otherApps({ text }, words),
  ];
}

function saveFile(file: File): boolean {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  // The browser reads the file after the click has returned.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return true;
}

/** The browser's own sharing, where it has one for this. */
function otherApps(data: ShareData, words: ShareWords): Way[] {
  if (!navigator.canShare?.(data)) return [];
  const run = async () => {
    try {
      await navigator.share(data);
      return true;
    } catch (error) {
      if (error instanceof DOMException && error.name === 'AbortError') return false;
      throw error;
    }
  };
  return [{ label: words.more, icon: MORE, run }];
}
