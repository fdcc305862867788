/** What the user can set for the camera tools. */
export interface ScannerSettings {
  /** 1 scans by itself, 2 at a tap, 4 a whole binder page. */
  readonly mode: number;
  readonly vibrateOnScan: boolean;
  readonly soundOnScan: boolean;
  readonly matchConfidence: 'less' | 'default' | 'more';
  readonly includePromos: boolean;
  /** A printing's code, or "primary" for each card's own. */
  readonly defaultVariant: string;
  readonly pauseForMultiMatch: boolean;
  /** "set:" or "series:", then its name, a colon and its id; empty for all cards. */
  readonly filterSet: string;
  readonly highFps: boolean;
  readonly animatePolygon: boolean;
  readonly highValueChimeEnabled: boolean;
  /** US dollars. */
  readonly highValueThreshold: number;
  /** Of what the device's light can do. */
  readonly torchStrength: number;
  readonly centeringMatchScans: boolean;
}

export const defaultSettings: ScannerSettings = Object.freeze({
  mode: 1,
  vibrateOnScan: true,
  soundOnScan: true,
  matchConfidence: 'default',
  includePromos: true,
  defaultVariant: 'primary',
  pauseForMultiMatch: true,
  filterSet: '',
  highFps: false,
  animatePolygon: true,
  highValueChimeEnabled: true,
  highValueThreshold: 10,
  torchStrength: 1,
  centeringMatchScans: true,
});

export const SETTING_KEYS = Object.keys(defaultSettings) as (keyof ScannerSettings)[];
