/** Why a request for accounts is refused, with the error code that the hosted service has for it. */
export class Refusal extends Error {
  override name = 'Refusal';
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details: Record<string, unknown> = {},
  ) {
    super(message);
  }
}

export const tooMany = () => new Refusal(429, 'over_request_rate_limit', 'Request rate limit reached');
