/**
 * HTTP requests. A replacement for `fetch`, for client libraries as well, that adds a timeout for connections that have
 * gone silent: when a phone changes networks, old connections neither answer nor fail.
 */
import { connectionSignal } from '@platform/network';

export interface RequestOptions extends RequestInit {
  /**
   * A timeout in milliseconds without any data, before the response begins and between the chunks of its body. A slow
   * response may take as long as it needs; a dead connection fails with an "AbortError". No timeout by default.
   */
  timeLimit?: number;
}

export async function request(
  target: RequestInfo | URL,
  { timeLimit, ...options }: RequestOptions = {},
): Promise<Response> {
  const silence = new AbortController();
  const signals = [silence.signal, connectionSignal()];
  const callers = options.signal ?? (target instanceof Request ? target.signal : null);
  if (callers) signals.push(callers);
  const answer = fetch(target, { ...options, signal: AbortSignal.any(signals) });
  if (timeLimit === undefined) return answer;

  let timer: ReturnType<typeof setTimeout>;
  const heard = () => {
    clearTimeout(timer);
    timer = setTimeout(
      () => silence.abort(new DOMException(`Nothing received for ${timeLimit} ms`, 'AbortError')),
      timeLimit,
    );
  };
  const over = () => clearTimeout(timer);

  heard();
  try {
    const response = await answer;
    // A copy, since a body can be read only once, and that is for the caller to do.
    void listen(response.clone(), heard).then(over, over);
    return response;
  } catch (error) {
    over();
    throw error;
  }
}

async function listen({ body }: Response, heard: () => void) {
  heard();
  const pieces = body?.getReader();
  while (pieces && !(await pieces.read()).done) heard();
}
