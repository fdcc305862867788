export interface Sender {
  /** The number of the machine that asked, as far as it can be known: what limits are counted by. */
  address: string;
  /** Nobody stands between this very machine and the server. A proxy beside it may not say that it is one. */
  seemsLocal: boolean;
}

/** Answers one request. */
export type Handler = (request: Request, sender: Sender) => Promise<Response>;

/** Thrown in place of an answer to end the connection without one. */
export class Hangup extends Error {
  override name = 'Hangup';
}

/** The short body that every failed request gets. */
export const failure = (status: number, message: string, headers: Record<string, string> = {}) =>
  Response.json({ message }, { status, headers });
