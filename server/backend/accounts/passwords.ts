// Checks new passwords, and hashes them slowly with scrypt on Node's own threads.
import { dictionary } from '@zxcvbn-ts/language-common';
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { FairQueue } from '../../fairQueue.ts';
import { namesOf, type Sender } from '../../http/sender.ts';
import { Refusal } from './refusal.ts';

const SHORTEST = 6;
const LONGEST_BYTES = 72;

/** Some 50,000 passwords that were found most often in leaks, which attackers try first. */
const COMMON: ReadonlySet<string> = new Set(dictionary['passwords-common']);

export function checkNewPassword(password: string) {
  if (password.length < SHORTEST) {
    throw new Refusal(422, 'weak_password', `Password should be at least ${SHORTEST} characters.`, {
      weak_password: { reasons: ['length'] },
    });
  }
  if (Buffer.byteLength(password) > LONGEST_BYTES) {
    throw new Refusal(400, 'validation_failed', `Password cannot be longer than ${LONGEST_BYTES} characters`);
  }
  if (COMMON.has(password.toLowerCase())) {
    throw new Refusal(422, 'weak_password', 'Password is known to be weak and easy to guess.', {
      weak_password: { reasons: ['pwned'] },
    });
  }
}

/**
 * Hashing one password keeps a core busy for a quarter of a second, on the threads that Node also reads files with. So
 * few are hashed at once, and whoever asks for many waits longest.
 */
const hashing = new FairQueue({ each: 2, total: 2, waiting: 100 });

/**
 * The cost parameters of scrypt. Each hash keeps its own, so that they can be raised later without locking anyone out.
 */
interface Effort {
  N: number;
  r: number;
  p: number;
}
const EFFORT: Effort = { N: 2 ** 15, r: 8, p: 3 };

export async function hashPassword(password: string, sender: Sender): Promise<string> {
  const salt = randomBytes(16);
  return format(salt, await derive(password, salt, EFFORT, sender));
}

/**
 * Compares a password with a stored hash. Without one it compares with a dummy hash, so that the time doesn't tell
 * which addresses have an account.
 */
export async function isPassword(
  password: string,
  kept: string | null | undefined,
  sender: Sender,
): Promise<boolean> {
  const [, N, r, p, salt, hash] = (kept ?? NOBODYS).split('$');
  const expected = Buffer.from(hash!, 'base64');
  const effort = { N: Number(N), r: Number(r), p: Number(p) };
  const given = await derive(password, Buffer.from(salt!, 'base64'), effort, sender);
  return timingSafeEqual(given, expected) && kept != null;
}

const NOBODYS = format(randomBytes(16), randomBytes(32));

function format(salt: Buffer, hash: Buffer) {
  return ['scrypt', EFFORT.N, EFFORT.r, EFFORT.p, salt.toString('base64'), hash.toString('base64')].join('$');
}

const derive = (password: string, salt: Buffer, effort: Effort, sender: Sender) =>
  hashing.run(
    namesOf(sender),
    () =>
      new Promise<Buffer>((resolve, reject) => {
        const options = { ...effort, maxmem: 256 * effort.N * effort.r };
        scrypt(password, salt, 32, options, (error, key) => (error ? reject(error) : resolve(key)));
      }),
  );
