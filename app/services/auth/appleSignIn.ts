/** Apple's way of telling who the user is. */
import { APPLE_SERVICES_ID } from '@formats/signInClients';

export interface AppleAuthorization {
  authorizationCode: string;
  platform: 'android';
}

/** Has the user confirm with Apple once more. Nothing when they change their mind. */
export async function getAppleAuthorizationCode(): Promise<AppleAuthorization | undefined> {
  const { signInWith } = await import('@platform/signInProviders');
  const answer = await signInWith('apple', { clientId: APPLE_SERVICES_ID, nonce: crypto.randomUUID() });
  return answer && { authorizationCode: answer.authorizationCode, platform: 'android' };
}
