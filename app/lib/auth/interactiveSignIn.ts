/** Whether the next sign-in that the backend announces was begun by the user, here and now. */
let isInteractive = false;
let begun = 0;

export function markInteractiveSignIn(): void {
  isInteractive = true;
  begun++;
}

/** The number of sign-ins so far. Work for one user is stale once it has changed. */
export const signInsBegun = (): number => begun;

export const isInteractiveSignIn = (): boolean => isInteractive;

export function consumeInteractiveSignIn(): boolean {
  const was = isInteractive;
  isInteractive = false;
  return was;
}

/** Wraps a call that signs in, so that the sign-in counts as begun by the user. */
export async function interactiveAuth<Result extends { error: unknown }>(
  signIn: () => Promise<Result>,
): Promise<Result> {
  markInteractiveSignIn();
  try {
    const result = await signIn();
    if (result.error) isInteractive = false;
    return result;
  } catch (error) {
    isInteractive = false;
    throw error;
  }
}
