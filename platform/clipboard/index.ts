/** The device's clipboard. */

/** The text did not reach the clipboard: the page isn't in front, or the browser refuses. */
class ClipboardRefusedError extends Error {
  override name = 'ClipboardRefusedError';
}

/** Call it straight from a tap: browsers refuse a page that writes by itself. */
export async function writeToClipboard(text: string): Promise<void> {
  try {
    // `navigator.clipboard` needs HTTPS. Without it there is only the deprecated command.
    if (navigator.clipboard) await navigator.clipboard.writeText(text);
    else copyByCommand(text);
  } catch (cause) {
    throw new ClipboardRefusedError('The text did not reach the clipboard.', { cause });
  }
}

function copyByCommand(text: string): void {
  let written = false;
  const write = (event: ClipboardEvent) => {
    event.clipboardData?.setData('text/plain', text);
    event.preventDefault();
    written = true;
  };
  document.addEventListener('copy', write);
  try {
    // The command's own answer can be true although nothing was copied.
    document.execCommand('copy');
  } finally {
    document.removeEventListener('copy', write);
  }
  if (!written) throw new Error('the browser ignored the copy command');
}
