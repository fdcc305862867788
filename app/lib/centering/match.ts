/** Which card of the catalogue was measured: as it was recognised, chosen or stored, and how it is shown. */
import type { Match } from '@platform/vision';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { formatSetNameWithYear } from '@app/lib/catalog/browsing/setDates';
import {
  isLanguageCode,
  languageShort,
  pickerLanguages,
  preferredLanguage,
  shownLanguage,
} from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { printingFor } from '@formats/v3PrintingCodes';
import {
  getNextVariant,
  getVariantLabel,
  getVariantShortLabel,
  resolveDefaultVariant,
} from '@app/lib/catalog/variantTypes';
import { stickyLanguageOf } from '@app/lib/scanList/defaults';
import type { Lookup } from './ereader';
import { isKnownVariant, type CenteringMatch } from './storage';

/**
 * Undefined where the catalogue has no entry at hand, so each reader below needs a fallback.
 */
type Item = CatalogItem | undefined;

/**
 * Text fields fall back to '' without an item, while variant and language are left out as keys, so
 * a later check finds them absent.
 */
function enrich(id: string, name: string, item: Item, preference: string): CenteringMatch {
  const variant = item && resolveDefaultVariant(item, preference);
  const language =
    item && preferredLanguage(item, categoryLanguages(item.categoryId), stickyLanguageOf(item.categoryId));
  return {
    id,
    name,
    number: item?.number ?? '',
    setName: item?.setName ?? '',
    rarity: item?.rarity ?? '',
    ...(variant && { variant }),
    ...(language && { language }),
  };
}

/** The likeliest card, as far as its name is known. */
export function buildMatch(
  candidates: readonly Match[],
  lookup: Lookup,
  preference: string,
): CenteringMatch | undefined {
  // Only the first candidate counts, so the list must come best first. If it has no id or no name,
  // the second isn't tried.
  const [best] = candidates;
  if (!best?.id) return undefined;
  const item = lookup(best.id);
  // `||` rather than `??`, so that an empty recognised name also gives way to the catalogue's.
  const name = best.name || item?.name;
  return name ? enrich(best.id, name, item, preference) : undefined;
}

/**
 * A Set keeps the order of first occurrence, so the ranking survives: ids a, '', b, a become a, b.
 */
export const candidateIds = (candidates: readonly Match[]): string[] => [
  ...new Set(candidates.map(({ id }) => id).filter(Boolean)),
];

/** The cards to choose among. Empty when only one is known. */
export function matchCandidateIds(candidates: readonly Match[], lookup: Lookup): string[] {
  // Unknown ids go before the count: of two candidates with one in the catalogue, nothing is left
  // to choose and the list is empty.
  const known = candidateIds(candidates).filter((id) => lookup(id));
  return known.length > 1 ? known : [];
}

/**
 * With no recognised name to fall back on, the result is undefined until the lookup has the card
 * and its name.
 */
export function buildMatchFromCard(
  id: string,
  lookup: Lookup,
  preference: string,
): CenteringMatch | undefined {
  const item = lookup(id);
  return item?.name ? enrich(id, item.name, item, preference) : undefined;
}

/** The printing that is shown, which need not be the one that was stored; "" for none. */
export function shownVariantId(match: CenteringMatch, item: Item, preference: string): string {
  // An unknown code counts as none, which lets v3Variant or the default take over.
  const stored = isKnownVariant(match.variant) ? match.variant : '';
  if (!item) return stored;
  // Consulted only when no usable variant is stored, so a printing picked later wins over it.
  if (!stored && isKnownVariant(match.v3Variant) && item.variants.length > 0)
    return printingFor(item.variants, match.v3Variant);
  // A stored printing that the item doesn't list is replaced by the default, and stays only if
  // there is no default.
  return item.variants.includes(stored) ? stored : (resolveDefaultVariant(item, preference) ?? stored);
}

/** The same object where there is no other printing. */
export function cycleVariant(match: CenteringMatch, item: Item, preference: string): CenteringMatch {
  // Steps on from the printing on show, not the stored one, so that a press moves away from what
  // the user sees. The "" for none becomes null.
  const variant = item && getNextVariant(item, shownVariantId(match, item, preference) || null);
  if (!variant) return match;
  // The copy drops v3Variant, as the picked variant now decides; the match passed in stays
  // unchanged.
  const { v3Variant: _, ...rest } = match;
  return { ...rest, variant };
}

export const variantShortLabel = (code: string): string => code && getVariantShortLabel(code);
export const variantFullLabel = (code: string): string => code && getVariantLabel(code);

/** Null for a card's plain printing, which needs no mention. */
export function listVariantSuffix(match: CenteringMatch | undefined, item: Item): string | null {
  const variant = match?.variant;
  if (!isKnownVariant(variant)) return null;
  // With an item, its first listed printing is the plain one: for variants ['h', 'n'], 'h' gives
  // null and 'n' its label. Only without an item do the fixed codes decide.
  const isPlain = item ? item.variants[0] === variant : variant === 'n' || variant === 'no';
  return isPlain ? null : variantShortLabel(variant);
}

export const listLanguageSuffix = (match: CenteringMatch | undefined): string | null =>
  isLanguageCode(match?.language) ? languageShort(match.language) : null;

export function withLanguage(match: CenteringMatch, language: string | null): CenteringMatch {
  // The key is taken out first, so null leaves a match without any language key instead of one set
  // to null.
  const { language: _, ...rest } = match;
  return language === null ? rest : { ...rest, language };
}

export const matchSetLine = (match: CenteringMatch, item: Item): string =>
  item?.setName
    ? formatSetNameWithYear({
        name: item.setName,
        releaseDate: item.setReleaseDate,
        setType: item.setType,
      })
    : match.setName;

export interface MatchView {
  readonly name: string;
  readonly setLine: string;
  readonly variantShort: string;
  readonly variantLabel: string;
  readonly canCycleVariant: boolean;
  readonly languageCode: string | null;
  readonly languages: readonly string[];
}

/**
 * Both labels come from one shownVariantId call, so they can't name different printings. Without
 * an item the language is null, the picker is empty and cycling is off.
 */
export function matchViewFor(match: CenteringMatch, item: Item, preference: string): MatchView {
  const variant = shownVariantId(match, item, preference);
  const languages = item ? categoryLanguages(item.categoryId) : null;
  return {
    name: match.name,
    setLine: matchSetLine(match, item),
    variantShort: variantShortLabel(variant),
    variantLabel: variantFullLabel(variant),
    canCycleVariant: (item?.variants.length ?? 0) > 1,
    languageCode: item ? shownLanguage(languages, match.language) : null,
    languages: item ? pickerLanguages(item, languages, match.language) : [],
  };
}
