import type { Sender } from './http/sender.ts';

/**
 * One of the services behind the server's port. They use the web platform's Request and Response, so that tests can
 * call them without a network, and faults can be injected into any answer.
 */
export interface Service {
  /** Without a `sender`, all requests count as one machine's. */
  handle(request: Request, sender?: Sender): Promise<Response>;
  /** Starts background work. By then, all services answer requests. */
  start?(): void;
  close(): Promise<void>;
}
