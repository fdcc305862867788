// Fault injection: simulates bad networks and failing services, for any answer by path and method.
import { setTimeout as wait } from 'node:timers/promises';
import { failure, Hangup } from './handler.ts';

/** The kinds of faults, as the desk describes them. */
export const FAULT_KINDS = {
  delay: 'answers late',
  refuse: 'ends the connection, nothing is done',
  forget: 'does its work, then ends the connection',
  stall: 'stops half-way through the answer',
  502: 'fails with 502',
  503: 'fails with 503',
  504: 'fails with 504',
} as const;

export interface Fault {
  kind: keyof typeof FAULT_KINDS;
  /** The path that the fault applies to; `*` matches any text. If it contains a `?`, the query has to match as well. */
  path: string;
  /** Any method, unless one is named. */
  method?: string;
  /** How many requests the fault applies to. By default it lasts until it is cleared. */
  times?: number;
  /** How long an answer is delayed. */
  milliseconds?: number;
}

export class Faults {
  #faults: Fault[] = [];

  put(fault: Fault) {
    this.#faults.push({ ...fault });
  }

  /** Faults that still apply to coming requests. */
  list(): readonly Fault[] {
    return this.#faults;
  }

  clear() {
    this.#faults = [];
  }

  /** Returns the service's answer, changed by the first fault that applies to the request. */
  async spoil(request: Request, answer: () => Promise<Response>): Promise<Response> {
    const fault = this.#take(request);
    switch (fault?.kind) {
      case undefined:
        return answer();
      case 'delay':
        await wait(fault?.milliseconds ?? 1000, undefined, { signal: request.signal });
        return answer();
      case 'refuse':
        throw new Hangup();
      case 'forget':
        await (await answer()).arrayBuffer();
        throw new Hangup();
      case 'stall':
        return stalled(await answer());
      default:
        return failure(Number(fault?.kind), 'The service is out of order.');
    }
  }

  #take({ method, url }: Request): Fault | undefined {
    const fault = this.#faults.find(
      (fault) => (!fault.method || fault.method === method) && matches(fault.path, new URL(url)),
    );
    if (fault?.times !== undefined && --fault.times <= 0) {
      this.#faults = this.#faults.filter((other) => other !== fault);
    }
    return fault;
  }
}

function matches(pattern: string, { pathname, search }: URL) {
  const parts = pattern.split('*').map((part) => part.replace(/[^\w/]/g, '\\$&'));
  return new RegExp(`^${parts.join('.*')}$`, 's').test(pattern.includes('?') ? pathname + search : pathname);
}

/** Sends the first half of the body and then stalls. An answer without a body can't stall and stays as it is. */
async function stalled(answer: Response): Promise<Response> {
  if (!answer.body) return answer;
  const whole = new Uint8Array(await answer.arrayBuffer());
  const headers = new Headers(answer.headers);
  headers.set('content-length', String(whole.length));
  // Tests can recognise the fault by this header, and needn't wait for the app's timeout.
  headers.set('x-fault', 'stall');
  const body = new ReadableStream({
    start: (stream) => stream.enqueue(whole.subarray(0, whole.length / 2)),
  });
  return new Response(body, { status: answer.status, headers });
}
