// Passes a message from the app on to its makers.
import { Limit } from '../accounts/limit.ts';
import type { BackendFunction } from './index.ts';

const LONGEST = { email: 254, message: 20_000, subject: 200, appVersion: 32 };

const messages = new Limit(5, 10 * 60_000, Date.now);

const refuse = (error: string, status: number) => Response.json({ error }, { status });

const submitContact: BackendFunction = async ({ request, sender, user, sendMail, supportEmail }) => {
  const given = ((await request.json().catch(() => null)) ?? {}) as Record<string, unknown>;
  const text = (name: keyof typeof LONGEST) => {
    const value = given[name] ?? '';
    return typeof value === 'string' && value.length <= LONGEST[name] ? value.trim() : undefined;
  };
  const [email, message, subject, appVersion] = [
    text('email'),
    text('message'),
    text('subject'),
    text('appVersion'),
  ];
  const isComplete = email && /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email) && message && message.length >= 10;
  if (!isComplete || subject === undefined || appVersion === undefined) return refuse('bad_request', 400);
  if (!messages.take(`${sender} ${email.toLowerCase()}`)) return refuse('rate_limited', 429);
  await sendMail({
    to: supportEmail,
    // A header ends with its line.
    subject: subject.replace(/\s+/g, ' ') || 'A message from the app',
    text: `${message}\n\nFrom ${email}, version ${appVersion || 'unknown'}, account ${user?.claims.sub ?? 'none'}\n`,
  });
  return Response.json({});
};

export default submitContact;
