/** Answers one request. The peer is the network address that the request came from. */
export type Handler = (request: Request, peer: string) => Promise<Response>;

/** Thrown in place of an answer to end the connection without one. */
export class Hangup extends Error {
  override name = 'Hangup';
}

/** The short body that every failed request gets. */
export const failure = (status: number, message: string, headers: Record<string, string> = {}) =>
  Response.json({ message }, { status, headers });
