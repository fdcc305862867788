// Bad networks and failing services on demand, put on any answer by path and method.
import { setTimeout as wait } from 'node:timers/promises';
import { failure, Hangup } from './handler.ts';

/** What can go wrong, as the desk's page tells it. */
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
  /** The path it applies to; * stands for any text. With a ? in it, the query has to match as well. */
  path: string;
  /** Any method, unless one is named. */
  method?: string;
  /** For so many requests; until it is cleared, unless a number is given. */
  times?: number;
  /** For how long an answer is held back. */
  milliseconds?: number;
}

export class Faults {
  #faults: Fault[] = [];

  put(fault: Fault) {
    this.#faults.push({ ...fault });
  }

  /** What still waits for requests. */
  list(): readonly Fault[] {
    return this.#faults;
  }

  clear() {
    this.#faults = [];
  }

  /** The answer of a service, spoilt by the first fault that applies. */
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

/** The first half of a body, and then nothing more. An answer without a body is over before it can stall. */
async function stalled(answer: Response): Promise<Response> {
  if (!answer.body) return answer;
  const whole = new Uint8Array(await answer.arrayBuffer());
  const headers = new Headers(answer.headers);
  headers.set('content-length', String(whole.length));
  // For tests that would rather not wait until the app gives up.
  headers.set('x-fault', 'stall');
  const body = new ReadableStream({
    start: (stream) => stream.enqueue(whole.subarray(0, whole.length / 2)),
  });
  return new Response(body, { status: answer.status, headers });
}
