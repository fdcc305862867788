/**
 * One of the services behind the server's port. They use the web platform's Request and Response, so that tests can
 * call them without a network, and faults can be injected into any answer.
 */
export interface Service {
  /** `sender` is the client's IP address, for rate limits. */
  handle(request: Request, sender?: string): Promise<Response>;
  /** Starts background work. By then, all services answer requests. */
  start?(): void;
  close(): Promise<void>;
}
