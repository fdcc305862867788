/**
 * Whether a request comes from a page of this server, and not from another site that is open in the same browser (CSRF
 * protection). Browsers tell this in a header. Other programs send no such header and are trusted.
 */
export function isFromOwnPage({ headers, url }: Request): boolean {
  const site = headers.get('sec-fetch-site');
  if (site) return site === 'same-origin' || site === 'none';
  const origin = headers.get('origin');
  return origin === null || origin === new URL(url).origin;
}

/**
 * Whether the request's host name is really this machine's. Another site could let its own name point here and would
 * then count as the same origin (DNS rebinding). Over HTTPS the certificate proves the name.
 */
export function isOwnName({ url }: Request): boolean {
  const { protocol, hostname } = new URL(url);
  return protocol === 'https:' || hostname === 'localhost' || /^(\[.*\]|[\d.]+)$/.test(hostname);
}
