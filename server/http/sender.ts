/**
 * False when a page from elsewhere, open in the same browser, is behind a request. Browsers tell so themselves;
 * programs that are no browser say nothing and are trusted as far as their machine is.
 */
export function isFromOwnPage({ headers, url }: Request): boolean {
  const site = headers.get('sec-fetch-site');
  if (site) return site === 'same-origin' || site === 'none';
  const origin = headers.get('origin');
  return origin === null || origin === new URL(url).origin;
}

/**
 * False for a name that someone else's name server may have pointed at this machine, which would make their page one
 * of the same origin. Over HTTPS the certificate speaks for the name.
 */
export function isOwnName({ url }: Request): boolean {
  const { protocol, hostname } = new URL(url);
  return protocol === 'https:' || hostname === 'localhost' || /^(\[.*\]|[\d.]+)$/.test(hostname);
}
