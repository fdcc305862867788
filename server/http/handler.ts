export interface Sender {
  /** The client's IP address as far as it is known, for rate limits. With IPv6 it is the network's address. */
  address: string;
  /**
   * Whether the request comes directly from this machine. A proxy on this machine that doesn't say for whom it asks
   * looks the same.
   */
  seemsLocal: boolean;
}

/** Answers a request. */
export type Handler = (request: Request, sender: Sender) => Promise<Response>;

/** Thrown by a handler to close the connection without an answer. */
export class Hangup extends Error {
  override name = 'Hangup';
}

/** The JSON answer that every failed request gets. */
export const failure = (status: number, message: string, headers: Record<string, string> = {}) =>
  Response.json({ message }, { status, headers });
