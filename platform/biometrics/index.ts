/**
 * The device's own check that its user is there: a finger, a face, or the code that unlocks the screen. Browsers leave
 * it to sign-ins on servers, so a page on its own finds a device without any.
 */

export type BiometricKind = 'facialRecognition' | 'fingerprint' | 'iris';

export interface Presence {
  /** How the device could ask. */
  hasHardware: boolean;
  kinds: readonly BiometricKind[];
  isEnrolled: boolean;
}

/** Why the user's presence was not proven. */
export type PresenceFailure = 'cancel' | 'lockout' | 'notEnrolled' | 'noHardware' | 'unknown';

interface Biometrics {
  capability(): Promise<Presence>;
  /** The best that is set up on the device: a code alone can prove presence too. */
  enrolledLevel(): Promise<'none' | 'code' | 'biometric'>;
  /** Asks the user; the device's code counts as well. Answers nothing once presence is proven. */
  prove(prompt: { message: string; cancel: string }): Promise<PresenceFailure | undefined>;
}

export const biometrics: Biometrics = {
  capability: async () => ({ hasHardware: false, kinds: [], isEnrolled: false }),
  enrolledLevel: async () => 'none',
  prove: async () => 'noHardware',
};
