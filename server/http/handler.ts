import type { Sender } from './sender.ts';

/** Answers a request. */
export type Handler = (request: Request, sender: Sender) => Promise<Response>;

/** Thrown by a handler to close the connection without an answer. */
export class Hangup extends Error {
  override name = 'Hangup';
}

/** The JSON answer that every failed request gets. */
export const failure = (status: number, message: string, headers: Record<string, string> = {}) =>
  Response.json({ message }, { status, headers });

/** The answer when too many requests wait already. The app tries again later, as after any answer from 500 on. */
export const crowded = () => failure(503, 'Too many requests are waiting.', { 'retry-after': '5' });
