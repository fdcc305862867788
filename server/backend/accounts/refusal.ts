/** Why the accounts refuse a request, by the hosted service's own code. */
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
