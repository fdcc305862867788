/** Texts such as "Artist: Mika Sorel", with which screens ask for all items that share an attribute. */
import { dexIdsForSpecies } from '@app/lib/pokedex/species';
import { SEALED_TYPES, type SealedType } from './categories';
import type { SearchFilters } from './search';

export interface AttributeQuery {
  attribute: string;
  term: string;
}

/** The filter for an attribute, with exactly one of these fields. */
export type AttributeFilter = Pick<
  SearchFilters,
  'artist' | 'rarity' | 'types' | 'subtypes' | 'sealedType' | 'dexIdsAny'
>;

export const SEALED_TYPE_ATTRIBUTE = 'Sealed Type';

/** The term may have colons of its own; lines after it don't count. */
export function parseAttributeQuery(text: string): AttributeQuery | null {
  const [, attribute, term] = /^([^]*?):(.+)/.exec(text)?.map((part) => part.trim()) ?? [];
  return attribute && term ? { attribute, term } : null;
}

export function sealedTypeOfQuery(text: string): SealedType | null {
  const query = parseAttributeQuery(text);
  if (query?.attribute !== SEALED_TYPE_ATTRIBUTE) return null;
  return SEALED_TYPES.find((type) => type === query.term) ?? null;
}

/** A Pokédex id, such as that of a regional form, counts more than the number in the text. */
export function buildAttributeFilter(text: string, dexId?: string | null): AttributeFilter | null {
  const { attribute, term } = parseAttributeQuery(text) ?? {};
  if (!attribute || !term) return null;
  switch (attribute) {
    case 'Artist':
      return { artist: term };
    case 'Rarity':
      return { rarity: term };
    case 'Type':
      return { types: [term] };
    case 'Subtype':
      return { subtypes: [term] };
    case SEALED_TYPE_ATTRIBUTE: {
      const sealedType = sealedTypeOfQuery(text);
      return sealedType && { sealedType };
    }
    case 'Pokédex #':
      return dexFilter(term, dexId);
    default:
      return null;
  }
}

function dexFilter(term: string, dexId?: string | null): AttributeFilter | null {
  if (dexId) return { dexIdsAny: [dexId] };
  const species = Number.parseInt(term, 10);
  if (Number.isNaN(species)) return null;
  const forms = dexIdsForSpecies(species);
  return { dexIdsAny: forms.length ? forms : [String(species)] };
}
