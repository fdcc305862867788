/**
 * The settings and constants of the camera tools. The stored settings may lack keys that came with a later version:
 * read them through `useScannerSettings` or merge them over `defaultSettings`.
 */

/** How the scanner takes cards: by itself, one at each press, or a whole binder page at each press. */
export const SCANNER_MODE = { auto: 1, tap: 2, binder: 4 } as const;

export type MatchConfidence = 'less' | 'default' | 'more';

export interface ScannerSettings {
  /** One of `SCANNER_MODE`. */
  readonly mode: number;
  readonly vibrateOnScan: boolean;
  readonly soundOnScan: boolean;
  readonly matchConfidence: MatchConfidence;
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
  /** From 0 to 1, as a part of the device's full light. */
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

interface Option<Value> {
  readonly label: string;
  readonly value: Value;
  /** No longer offered, but still valid where it is stored. */
  readonly hidden?: boolean;
}

/** The labels are keys of texts, after `components.scannerSettings.`. */
export const modeOptions: readonly Option<number>[] = [
  { label: 'modeSmartLabel', value: SCANNER_MODE.auto },
  { label: 'modeSnapshotLabel', value: SCANNER_MODE.tap },
  { label: 'modeBinderLabel', value: SCANNER_MODE.binder },
];

export const matchConfidenceOptions: readonly Option<MatchConfidence>[] = [
  { label: 'Less', value: 'less', hidden: true },
  { label: 'Default', value: 'default' },
  { label: 'More', value: 'more' },
];

export interface MatchThresholds {
  /** From 0 to 1: how sure the detector must be that it sees a card. */
  readonly minConfidence: number;
  /** By how many bits a card's hashes may differ from the catalogue's. */
  readonly maxDistance64: number;
  readonly maxDistance256: number;
}

export const matchConfidenceValues: Readonly<Record<MatchConfidence, MatchThresholds>> = {
  less: { minConfidence: 0.5, maxDistance64: 22, maxDistance256: 82 },
  default: { minConfidence: 0.5, maxDistance64: 18, maxDistance256: 70 },
  more: { minConfidence: 0.5, maxDistance64: 16, maxDistance256: 64 },
};

/** A still picture has no second try, so it is matched one step more generously. */
export const stillFrameMatchValues = (confidence: MatchConfidence): MatchThresholds =>
  matchConfidenceValues[confidence === 'more' ? 'default' : 'less'];

export const BINDER_MAX_CARDS = 9;
/** Lower than for single cards, since a binder's pocket blurs its card's edges. */
export const BINDER_MIN_CONFIDENCE = 0.2;
export const BINDER_DETECTED_COLOR = '#FFC107';
export const BINDER_MATCHED_COLOR = 'lime';

/** The most rows that the scan list holds. */
export const scanListLimit = 4000;

export const isCameraMode = (mode: number): boolean => Object.values<number>(SCANNER_MODE).includes(mode);

/** Whether cards are scanned only when the shutter is pressed. */
export const usesShutter = (mode: number): boolean =>
  mode === SCANNER_MODE.tap || mode === SCANNER_MODE.binder;

export const getPauseForMultiMatch = (settings?: Partial<ScannerSettings> | null): boolean =>
  settings?.pauseForMultiMatch ?? defaultSettings.pauseForMultiMatch;
