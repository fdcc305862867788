/** Pictures from the network. */
export { retryPicture } from './retry';

/** Fetches the picture and reads it, so that it can be drawn at once. Returns the way to let go of it. */
export function preparePicture(address: string): () => void {
  const picture = new Image();
  picture.src = address;
  // Errors are ignored here: they are handled when the picture is shown.
  picture.decode().catch(() => {});
  return () => picture.removeAttribute('src');
}
