/**
 * Checks that the device's user is present, by fingerprint, face or the code that unlocks the screen. In a browser this
 * uses WebAuthn: a passkey is created for the app, and only the proof that the device has verified its user counts.
 * Nobody signs in with it.
 */
import { device, type Presence as DevicePresence, type PresenceFailure } from '@platform/device';
import { keyValueStore } from '@platform/keyValue';

export type { PresenceFailure };
type BiometricKind = DevicePresence['kinds'][number];

interface Presence {
  /** How the device could ask. */
  hasHardware: boolean;
  kinds: readonly BiometricKind[];
  isEnrolled: boolean;
}

interface Biometrics {
  capability(): Promise<Presence>;
  /** The best that is set up on the device: a code alone can prove presence too. */
  enrolledLevel(): Promise<'none' | 'code' | 'biometric'>;
  /**
   * Asks the user to verify, by biometrics or the device's code. Resolves with the reason for a failure, or with
   * undefined on success.
   */
  prove(prompt: { message: string; cancel: string }): Promise<PresenceFailure | undefined>;
}

const KEY = 'biometrics.passkey';
const PATIENCE_MS = 60_000;

/** WebAuthn needs a domain name and doesn't work at an IP address. */
const hasAuthenticator = async (): Promise<boolean> =>
  !/^(\[.*\]|[\d.]+)$/.test(location.hostname) &&
  ((await globalThis.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable()) ?? false);

export const biometrics: Biometrics = {
  async capability() {
    const { presence } = device.facts;
    if (presence !== undefined) {
      const { kinds = [], isEnrolled = false } = presence ?? {};
      return { hasHardware: presence !== null, kinds, isEnrolled };
    }
    // A browser doesn't say which of its ways the device would take.
    const hasHardware = await hasAuthenticator();
    return { hasHardware, kinds: [], isEnrolled: hasHardware };
  },

  async enrolledLevel() {
    const { presence } = device.facts;
    if (presence === undefined) return (await hasAuthenticator()) ? 'biometric' : 'none';
    if (presence?.isEnrolled) return 'biometric';
    return presence?.hasCode ? 'code' : 'none';
  },

  async prove(prompt) {
    if (device.system?.provePresence) return device.system.provePresence(prompt);
    if (!(await hasAuthenticator())) return 'noHardware';
    try {
      return (await askAuthenticator()) ? undefined : 'unknown';
    } catch (error) {
      if (!(error instanceof DOMException)) throw error;
      // Browsers keep to themselves whether the user said no or ran out of time.
      return error.name === 'NotAllowedError' || error.name === 'AbortError' ? 'cancel' : 'unknown';
    }
  },
};

/** Creating the passkey asks for the user's presence just as using it does. */
async function askAuthenticator(): Promise<boolean> {
  const known = keyValueStore().getText(KEY);
  const challenge = crypto.getRandomValues(new Uint8Array(32));
  const credential = known
    ? await navigator.credentials.get({
        publicKey: {
          challenge,
          timeout: PATIENCE_MS,
          userVerification: 'required',
          allowCredentials: [
            { type: 'public-key', id: Uint8Array.from(JSON.parse(known)), transports: ['internal'] },
          ],
        },
      })
    : await navigator.credentials.create({
        publicKey: {
          challenge,
          timeout: PATIENCE_MS,
          rp: { name: 'Varnelle' },
          user: {
            id: crypto.getRandomValues(new Uint8Array(16)),
            name: 'Varnelle on this device',
            displayName: 'Varnelle',
          },
          pubKeyCredParams: [
            { type: 'public-key', alg: -7 },
            { type: 'public-key', alg: -257 },
          ],
          authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required' },
        },
      });
  if (!(credential instanceof PublicKeyCredential)) return false;
  const answer = credential.response as AuthenticatorAssertionResponse | AuthenticatorAttestationResponse;
  const data =
    answer instanceof AuthenticatorAttestationResponse
      ? answer.getAuthenticatorData()
      : answer.authenticatorData;
  if (!wasVerified(data)) return false;
  if (!known) keyValueStore().set(KEY, JSON.stringify([...new Uint8Array(credential.rawId)]));
  return true;
}

/** Reads the flag "user verified", which comes after the hash of the page's name. */
const wasVerified = (data: ArrayBuffer): boolean => (new Uint8Array(data)[32]! & 0b100) !== 0;
