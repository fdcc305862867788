/** Short vibrations that answer a touch. Devices without a motor stay still. */

/** Milliseconds of vibration, pause, vibration and so on. */
const PATTERNS = {
  /** Something was taken or held. */
  Flick: [12],
  /** Something ended without a result. */
  SystemNotificationWarning: [30, 90, 30],
} satisfies Record<string, number[]>;

export type Haptic = keyof typeof PATTERNS;

let on = true;

export function switchHaptics(wanted: boolean): void {
  on = wanted;
}

export function playHaptic(name: Haptic): void {
  if (on) navigator.vibrate?.(PATTERNS[name]);
}
