/**
 * One of the services behind the server's port. Requests and answers are the web platform's own, so that a
 * service can be tried without a network, and faults can be put on any answer in one place.
 */
export interface Service {
  /** `sender` is the number of the machine that asks, for what is limited by it. */
  handle(request: Request, sender?: string): Promise<Response>;
  /** Begins what the service does by itself. It may ask the others, which all answer by then. */
  start?(): void;
  close(): Promise<void>;
}
