// Tells where a request comes from: from which network, and from whose page.
import { isIP } from 'node:net';

export interface Sender {
  /** The client's IPv4 address, or the first four groups of its IPv6 address, which are one household's network. */
  network: string;
  /**
   * What an internet provider gives one customer: the IPv4 address, or the first three groups, with 65,536 networks.
   * Phone networks put thousands of people into one, so limits by customer are wider, and never the only ones.
   */
  customer: string;
  /**
   * Whether the request comes directly from this machine. A proxy on this machine that doesn't say for whom it asks
   * looks the same.
   */
  seemsLocal: boolean;
  /** Resolves when the client has read the answer, or is gone. */
  hasRead: Promise<void>;
}

/** The names by which senders take turns: customers with each other, and the networks of each customer. */
export const namesOf = ({ customer, network }: Sender) => [customer, network] as const;

/** The sender at an IP address, in any of its forms. */
export const senderAt = (
  address: string,
  { seemsLocal = false, hasRead = Promise.resolve() }: Partial<Sender> = {},
): Sender => ({ ...networksOf(address), seemsLocal, hasRead });

function networksOf(address: string): Pick<Sender, 'network' | 'customer'> {
  const groups = isIP(address) === 6 ? groupsOf(address) : [];
  // Sockets and proxies for both kinds of addresses write an IPv4 one as ::ffff:192.0.2.1.
  const isIPv4 = groups.slice(0, 6).join(':') === '0:0:0:0:0:ffff';
  if (isIPv4 || !groups.length) {
    const own = isIPv4 ? groups.slice(6).flatMap(bytesOf).join('.') : address;
    return { network: own, customer: own };
  }
  return { network: groups.slice(0, 4).join(':'), customer: groups.slice(0, 3).join(':') };
}

const bytesOf = (group: string) => [parseInt(group, 16) >> 8, parseInt(group, 16) & 255];

/** The eight groups of an IPv6 address, without leading zeros. */
function groupsOf(address: string): string[] {
  // URLs have one form for each address. They know no zones, the network interfaces of addresses within a building.
  const short = new URL(`http://[${address.replace(/%.*/, '')}]`).hostname.slice(1, -1);
  const [before = [], after = []] = short.split('::').map((part) => part.split(':').filter(Boolean));
  return [...before, ...Array<string>(8 - before.length - after.length).fill('0'), ...after];
}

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
