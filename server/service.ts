/**
 * One of the services behind the server's port. Requests and answers are the web platform's own, so that a
 * service can be tried without a network, and faults can be put on any answer in one place.
 */
export interface Service {
  handle(request: Request): Promise<Response>;
  close(): Promise<void>;
}
