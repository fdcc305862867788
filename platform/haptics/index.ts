/** Short vibrations that answer a touch. Devices without a motor stay still. */

/** Milliseconds of vibration, pause, vibration and so on. */
const PATTERNS = {
  /** Something was taken or held. */
  Flick: [12],
  /** Something ended without a result. */
  SystemNotificationWarning: [30, 90, 30],
} satisfies Record<string, number[]>;

type Haptic = keyof typeof PATTERNS;

export function playHaptic(name: Haptic): void {
  navigator.vibrate?.(PATTERNS[name]);
}
