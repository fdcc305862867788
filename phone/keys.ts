/** The drawn keyboard. Its keys type into whichever field of the app has the focus. */

const ROWS = ['1234567890', 'qwertyuiop', 'asdfghjkl', 'zxcvbnm⌫', '⌄ ,.'];

export function drawKeys(place: HTMLElement, frame: HTMLIFrameElement, hide: () => void) {
  for (const letters of ROWS) {
    const row = document.createElement('div');
    for (const letter of letters) {
      const key = document.createElement('span');
      key.textContent = key.dataset.key = letter;
      row.append(key);
    }
    place.append(row);
  }
  place.addEventListener('mousedown', (event) => {
    // Keeps the focus in the field.
    event.preventDefault();
    const key = (event.target as HTMLElement).dataset.key;
    const page = frame.contentDocument;
    if (key === '⌄') hide();
    else if (key === '⌫') page?.execCommand('delete');
    else if (key) page?.execCommand('insertText', false, key);
  });
}
