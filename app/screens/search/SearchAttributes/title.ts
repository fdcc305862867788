/*
 * Makes the screen title from an attribute query: a translated name for a sealed product type,
 * otherwise the trimmed query, preceded by the region's word for a regional form.
 */
import { sealedTypeOfQuery } from '@app/lib/catalog/attributeQuery';
import type { Translate } from '@app/lib/i18n';
import { getPokedexById, isRegionalForm, KNOWN_REGIONS } from '@app/lib/pokedex/species';

/** The query as it is, but for what only the app's makers would understand. */
export function titleOf(searchQuery: string, dexId: string | undefined, t: Translate): string {
  const sealedType = sealedTypeOfQuery(searchQuery);
  if (sealedType)
    return t('screens:card.sealedTypeTitle', { type: t(`screens:card.sealedTypes.${sealedType}`) });
  // Stays undefined without a dexId, for an ordinary species or for an unknown id. No region word
  // is found then, and the join below leaves it out together with its space.
  const form = dexId && isRegionalForm(dexId) ? getPokedexById().get(dexId)?.name : undefined;
  const word = KNOWN_REGIONS.find((region) => form?.startsWith(`${region} `));
  return [word, searchQuery.trim()].filter(Boolean).join(' ');
}
