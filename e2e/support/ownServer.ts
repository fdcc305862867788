// Journeys share one server and run at the same time. One that injects faults or changes cards needs its own.
import { afterAll, inject } from 'vitest';
import { startOwnServer } from './product';

/** Starts a server for the calling test file, which stops with it. Returns its address. */
export async function ownServer(): Promise<string> {
  const { address, stop } = await startOwnServer(inject('program'));
  afterAll(stop);
  return address;
}
