// Tells where a new installation came from, as far as the link to the store says. Nothing of it is kept.
import type { BackendFunction } from './index.ts';

interface Report {
  installId?: unknown;
  android?: { referrer?: unknown } | null;
}

const installSource: BackendFunction = async ({ request }) => {
  const report = (await request.json().catch(() => null)) as Report | null;
  if (typeof report?.installId !== 'string') return Response.json({ error: 'bad_request' }, { status: 400 });
  const { referrer } = report.android ?? {};
  const link = new URLSearchParams(typeof referrer === 'string' ? referrer.slice(0, 2048) : '');
  const source = link.get('utm_source')?.slice(0, 36) || 'organic';
  return Response.json({ source, campaignId: link.get('utm_campaign')?.slice(0, 36) ?? null, final: true });
};

export default installSource;
