/**
 * The printings that a card can exist in. Their names and order come with the catalogue and are held here, so that
 * they can be read at once; a few rules about them are the app's own.
 */
import { PRIMARY_VARIANT_ORDER, shortPrintingName, type VariantCode } from '@formats/printings';
import { createSignal } from '@platform/signal';
import { compareText } from '@app/utils/compareText';
import type { CategoryId } from './regions';

export type { VariantCode };

export interface VariantType {
  code: VariantCode;
  name: string;
  /** Smallest first. */
  sortOrder: number | null;
  /** Null where the printing occurs in all of them. */
  categoryIds: CategoryId[] | null;
}

interface VariantRules {
  /** Counts in a set's progress. */
  progress?: true;
  /** Can be the user's usual printing. */
  preference?: true;
}

export const VARIANT_UI: Readonly<Record<string, VariantRules>> = {
  primary: { preference: true },
  n: { progress: true },
  h: { progress: true },
  fi: { progress: true, preference: true },
  fih: { progress: true },
  rh: { progress: true, preference: true },
  mh: { progress: true },
  pb: { progress: true, preference: true },
  mb: { progress: true, preference: true },
  fb: { progress: true, preference: true },
  es: { progress: true, preference: true },
  tr: { progress: true, preference: true },
  lb: { progress: true, preference: true },
  db: { progress: true, preference: true },
  qb: { progress: true, preference: true },
};

/** Not a printing, but the wish for each card's first one. */
export const DEFAULT_VARIANT_PREF = 'primary';
/** Under this code an item without printings is collected. */
export const NO_PRINTING_VARIANT: VariantCode = 'n';

/** Taken where a card lacks the preferred printing but has its partner. */
const PARTNERS: Readonly<Record<string, VariantCode>> = { fi: 'fih', sh: 'shh' };
const V3_SETTINGS: Readonly<Record<string, string>> = { no: 'primary', fo: 'primary', ho: 'h', fs: 'fi' };

let types: ReadonlyMap<VariantCode, VariantType> = new Map();
let version = 0;
const changed = createSignal();

export function setVariantTypes(rows: readonly VariantType[]): void {
  types = new Map(rows.map((row) => [row.code, row]));
  version++;
  changed.emit();
}

/** A version that changes whenever the printings' names or order may have changed. */
export const getVariantTypesVersion = (): number => version;

export const subscribeVariantTypes = changed.subscribe;

export const getVariantLabel = (code: VariantCode): string => types.get(code)?.name ?? code;

export const getVariantShortLabel = (code: VariantCode): string =>
  shortPrintingName(code) ?? getVariantLabel(code);

export function sortVariantCodes(codes: readonly VariantCode[]): VariantCode[] {
  const rank = (code: VariantCode) => types.get(code)?.sortOrder ?? Number.MAX_SAFE_INTEGER;
  return codes.toSorted((a, b) => rank(a) - rank(b) || compareText(a, b));
}

const codesWith = (rule: 'progress' | 'preference'): VariantCode[] =>
  sortVariantCodes(
    Object.keys(VARIANT_UI).filter((code) => VARIANT_UI[code]![rule] && code !== DEFAULT_VARIANT_PREF),
  );

export const progressVariantCodes = (): VariantCode[] => codesWith('progress');

/** What users can choose as their usual printing. */
export const pickerVariantCodes = (): string[] => [DEFAULT_VARIANT_PREF, ...codesWith('preference')];

interface Printed {
  variants: readonly VariantCode[];
}

/** The printings under which a copy of the item can be kept. */
export function collectionVariantCodes(item: Printed | null | undefined): VariantCode[] {
  if (!item) return [];
  return item.variants.length > 0 ? [...item.variants] : [NO_PRINTING_VARIANT];
}

export function resolveDefaultVariant(
  item: Printed | null | undefined,
  preference: string,
): VariantCode | null {
  const variants = item?.variants ?? [];
  const partner = Object.hasOwn(PARTNERS, preference) ? PARTNERS[preference]! : preference;
  return (
    [preference, partner, ...PRIMARY_VARIANT_ORDER].find((code) => variants.includes(code)) ??
    variants[0] ??
    null
  );
}

/** The printing after the current one, round and round. */
export function getNextVariant(
  item: Printed | null | undefined,
  current: VariantCode | null,
): VariantCode | null {
  const variants = item?.variants ?? [];
  if (variants.length === 0) return null;
  // A printing that isn't in the list has the index -1, and so leads to the first.
  const place = current === null ? -1 : variants.indexOf(current);
  return variants[(place + 1) % variants.length]!;
}

/** Reads the usual printing as an older generation of the app stored it. */
export const mapV3VariantSetting = (value: string): string =>
  Object.hasOwn(V3_SETTINGS, value) ? V3_SETTINGS[value]! : value;
