// Tells where a new installation came from, as far as the link to the store says. Nothing of it is kept.
import type { BackendFunction } from './index.ts';
import { Refused } from './refused.ts';

const installSource: BackendFunction = async ({ body: { installId, android } }) => {
  if (typeof installId !== 'string') throw new Refused('bad_request', 400);
  const { referrer } = (android ?? {}) as { referrer?: unknown };
  const link = new URLSearchParams(typeof referrer === 'string' ? referrer.slice(0, 2048) : '');
  const source = link.get('utm_source')?.slice(0, 36) || 'organic';
  return { source, campaignId: link.get('utm_campaign')?.slice(0, 36) ?? null, final: true };
};

export default installSource;
