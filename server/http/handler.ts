/** Answers one request. It comes from this very machine or from another one. */
export type Handler = (request: Request, fromThisMachine: boolean) => Promise<Response>;

/** Thrown in place of an answer to end the connection without one. */
export class Hangup extends Error {
  override name = 'Hangup';
}

/** The short body that every failed request gets. */
export const failure = (status: number, message: string, headers: Record<string, string> = {}) =>
  Response.json({ message }, { status, headers });
