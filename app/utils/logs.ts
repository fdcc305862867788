import { reports } from '@platform/reports';

// Only objects can be recognised: two equal texts may be two failures.
const recorded = new WeakSet<object>();

/**
 * Reports an error to the server, for failures that the user needn't hear of. Takes whatever was thrown and never
 * throws itself, so it can stand in any catch. An error that is rethrown and caught again makes one report.
 */
export function recordErrorOnce(thrown: unknown): void {
  if (typeof thrown === 'object' && thrown !== null) {
    if (recorded.has(thrown)) return;
    recorded.add(thrown);
  }
  reports.error(thrown);
}
