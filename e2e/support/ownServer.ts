// Journeys run side by side on one server. One that spoils its answers or changes its cards needs another.
import { afterAll, inject } from 'vitest';
import { startOwnServer } from './product';

/** The address of a server that is the calling file's alone, and ends with it. */
export async function ownServer(): Promise<string> {
  const { address, stop } = await startOwnServer(inject('program'));
  afterAll(stop);
  return address;
}
