/** Messages to the app's makers. */
import { invokeFunction } from '@app/lib/functions';
import { getCurrentVersion } from './appVersion';

/** Lengths are in 16-bit units, like those of the fields that the message is typed into. */
export const CONTACT_MESSAGE_MIN = 10;
export const CONTACT_MESSAGE_MAX = 20_000;
export const CONTACT_SUBJECT_MAX = 200;

interface ContactInput {
  email: string;
  message: string;
  /** The card that the message is about. */
  reportSubject?: string;
}

export function contactMessageProblem(message: string): 'empty' | 'too_short' | undefined {
  const { length } = message.trim();
  if (length === 0) return 'empty';
  return length < CONTACT_MESSAGE_MIN ? 'too_short' : undefined;
}

export const buildContactPayload = ({ email, message, reportSubject }: ContactInput, appVersion: string) => ({
  email: email.trim(),
  message: message.trim(),
  appVersion,
  platform: 'android',
  category: reportSubject === undefined ? 'other' : 'bug',
  ...(reportSubject !== undefined && { subject: reportSubject.slice(0, CONTACT_SUBJECT_MAX) }),
});

export const submitContact = (input: ContactInput) =>
  invokeFunction('submit-contact', buildContactPayload(input, getCurrentVersion()));
