/** Hands out an address for the picture, or none where there is no picture; returns a function that takes it back. */
export function lendAddress(
  picture: Promise<Blob | null>,
  onReady: (address: string | undefined, file: Blob | null) => void,
): () => void {
  let address: string | undefined;
  let isOver = false;
  void picture
    .catch(() => null)
    .then((file) => {
      if (isOver) return;
      if (file) address = URL.createObjectURL(file);
      onReady(address, file);
    });
  return () => {
    isOver = true;
    if (address) URL.revokeObjectURL(address);
  };
}
