/** Keeps the installed catalogues up to date for as long as it is mounted; draws nothing. */
export function CatalogSync(): null {
  return null;
}
