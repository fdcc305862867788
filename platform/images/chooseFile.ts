/** The browser's file chooser, which on a phone offers the photo library. Undefined when the user left it. */
export async function chooseFile(accept: string): Promise<File | undefined> {
  // Without a tap just before, the browser opens nothing and never answers.
  if (navigator.userActivation?.isActive === false) throw new Error('A file chooser opens only after a tap.');
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.hidden = true;
  // The input is put into the page, since the browser may drop a detached one while the user is still choosing.
  document.body.append(input);
  const answered = new Promise<void>((resolve) => {
    input.addEventListener('change', () => resolve());
    input.addEventListener('cancel', () => resolve());
  });
  input.click();
  await answered;
  input.remove();
  return input.files?.[0];
}
