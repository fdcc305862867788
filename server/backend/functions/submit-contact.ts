// Forwards a message from the app to its makers.
import { countsOf, type SenderLimit } from '../accounts/rateLimits.ts';
import type { BackendFunction } from './index.ts';
import { Refused } from './refused.ts';

const LONGEST = { email: 254, message: 20_000, subject: 200, appVersion: 32 };

/** At once, and in the mailbox of the makers by the end of a day. */
const MESSAGES: SenderLimit[] = [
  { kind: 'messages', most: { network: 5, customer: 50 }, minutes: 10 },
  { kind: 'messages of a day', most: { network: 100, customer: 100 }, minutes: 24 * 60 },
];

const submitContact: BackendFunction = async ({ body, sender, user, limits, messages }) => {
  const text = (name: keyof typeof LONGEST) => {
    const value = body[name] ?? '';
    return typeof value === 'string' && value.length <= LONGEST[name] ? value.trim() : undefined;
  };
  const [email, message, subject, appVersion] = [
    text('email'),
    text('message'),
    text('subject'),
    text('appVersion'),
  ];
  const isComplete = email && /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email) && message && message.length >= 10;
  if (!isComplete || subject === undefined || appVersion === undefined) throw new Refused('bad_request', 400);
  const isCounted = await limits.takeAll(MESSAGES.flatMap((limit) => countsOf(limit, sender)));
  if (!isCounted) throw new Refused('rate_limited', 429);
  const from = `From ${email}, version ${appVersion || 'unknown'}, account ${user?.claims.sub ?? 'none'}`;
  // A line break in the subject could add headers to the mail.
  const subjectLine = subject.replace(/\s+/g, ' ') || 'A message from the app';
  await messages.add({ subject: subjectLine, text: `${message}\n\n${from}\n` }, sender);
  return {};
};

export default submitContact;
