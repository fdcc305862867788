/** Apple's confirmation of who the user is. */
import { APPLE_SERVICES_ID } from '@formats/signInClients';

export interface AppleAuthorization {
  authorizationCode: string;
  platform: 'android';
}

/** Asks the user to confirm with Apple once more. Undefined when they cancel. */
export async function getAppleAuthorizationCode(): Promise<AppleAuthorization | undefined> {
  const { signInWith } = await import('@platform/signInProviders');
  const answer = await signInWith('apple', { clientId: APPLE_SERVICES_ID, nonce: crypto.randomUUID() });
  return answer && { authorizationCode: answer.authorizationCode, platform: 'android' };
}
