/** How the device recognises its user, in words and as a prompt. */
import { i18n } from '@app/lib/i18n';
import { recordErrorOnce } from '@app/utils/logs';
import { biometrics, type PresenceFailure } from '@platform/biometrics';

/** "biometric" is hardware of no known kind. */
export type SensorType = 'faceId' | 'fingerprint' | 'iris' | 'biometric';

const LABELS = {
  faceId: 'faceUnlock',
  fingerprint: 'fingerprint',
  iris: 'iris',
  biometric: 'generic',
} as const;
const ICONS = {
  faceId: 'face-recognition',
  fingerprint: 'fingerprint',
  iris: 'eye-outline',
  biometric: 'lock-outline',
} as const;

type BiometricLabel = (typeof LABELS)[SensorType];

export const biometricLabel = (type: SensorType | null): BiometricLabel => LABELS[type ?? 'biometric'];
export const biometricIcon = (type: SensorType | null) => ICONS[type ?? 'biometric'];
export const formatBiometricLabel = (label: BiometricLabel): string =>
  i18n.t(`screens:settings.biometric.kind.${label}`);

export interface BiometricCapability {
  hasHardware: boolean;
  isEnrolled: boolean;
  primaryType: SensorType | null;
}

let known: BiometricCapability | undefined;

/** The last answer, for a screen to begin with. */
export const knownCapability = () => known;

export async function getCapability(): Promise<BiometricCapability> {
  const { hasHardware, isEnrolled, kinds } = await biometrics.capability();
  const primaryType = kinds.includes('facialRecognition')
    ? 'faceId'
    : (['fingerprint', 'iris'] as const).find((kind) => kinds.includes(kind));
  known = { hasHardware, isEnrolled, primaryType: primaryType ?? (hasHardware ? 'biometric' : null) };
  return known;
}

export const lockScreenSensorType = ({ isEnrolled, primaryType }: BiometricCapability): SensorType | null =>
  isEnrolled ? primaryType : null;

/** No prompt could ever succeed. Without a clear answer the lock stays as it is. */
export async function isLockUnsatisfiable(): Promise<boolean> {
  try {
    return (await biometrics.enrolledLevel()) === 'none';
  } catch (error) {
    recordErrorOnce(error);
    return false;
  }
}

export type BiometricAuthResult = { success: true } | { success: false; reason: PresenceFailure | 'busy' };

let isPromptOpen = false;

/** Prompts for the user's fingerprint, face or PIN. Never throws, and never opens a second prompt. */
export async function authenticate(message: string): Promise<BiometricAuthResult> {
  if (isPromptOpen) return { success: false, reason: 'busy' };
  isPromptOpen = true;
  try {
    const reason = await biometrics.prove({ message, cancel: i18n.t('buttons.cancel') });
    return reason ? { success: false, reason } : { success: true };
  } catch (error) {
    recordErrorOnce(error);
    return { success: false, reason: 'unknown' };
  } finally {
    isPromptOpen = false;
  }
}
