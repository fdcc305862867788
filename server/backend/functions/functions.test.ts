/*
 * Checks how functions are dispatched and how their caller is recognised, with one tiny function
 * and no running server. A real client sends its requests straight to the handler, and the tokens
 * are signed with secrets from a temporary folder that is removed at the end.
 */
import { FunctionsHttpError } from '@supabase/supabase-js';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { senderAt } from '../../http/sender.ts';
import { AccessTokens } from '../caller.ts';
import { openSecrets } from '../secrets.ts';
import { KEY, clientOf } from '../testing.ts';
import { answerFunctions, type BackendFunction } from './index.ts';
import { signedIn } from './refused.ts';

let folder: string;
let tokens: AccessTokens;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-functions-'));
  tokens = new AccessTokens(await openSecrets(folder), Date.now);
});
afterAll(() => rm(folder, { recursive: true }));

/**
 * The test needs no more of a database than an `as` that does nothing. The cast to `never` below
 * hides what is absent, so a function that uses more would fail only when it runs.
 */
const database = { as: async () => {} };

const greet: BackendFunction = async ({ body, user }) => ({
  text: `${String(body.greeting)}, ${signedIn(user).claims.email}`,
});

test('a function knows who calls it, and a token that no longer holds is nobody’s', async () => {
  const answer = answerFunctions({ tokens, key: KEY, database } as never, { greet });
  // Without an expiry no token is written, and the client calls as nobody.
  const invoke = (exp?: number) => {
    const token = exp && tokens.write({ email: 'ann@cards.example', role: 'authenticated', exp } as never);
    const handle = (request: Request) =>
      answer(request, new URL(request.url).pathname.slice('/functions/v1/'.length), undefined, senderAt(''));
    return clientOf(handle, token || undefined).functions.invoke('greet', { body: { greeting: 'Hello' } });
  };
  // Expiry counts in seconds, so a time in milliseconds lies many thousands of years ahead, while
  // 1 is long past.
  expect((await invoke(Date.now())).data).toEqual({ text: 'Hello, ann@cards.example' });
  for (const { error } of [await invoke(), await invoke(1)]) {
    expect(error).toBeInstanceOf(FunctionsHttpError);
    expect(await error.context.json()).toEqual({ error: 'invalid_token' });
  }
});
