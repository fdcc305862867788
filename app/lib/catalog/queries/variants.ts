/** The table of printings, which labels and the order of printings are taken from while screens draw. */
import type { CategoryId } from '../regions';
import {
  getVariantTypesVersion,
  setVariantTypes,
  sortVariantCodes,
  type VariantCode,
  type VariantType,
} from '../variantTypes';
import { parseJsonArray, strings } from './columns';
import { readAll } from './reading';

interface VariantTypeRow {
  code: VariantCode;
  name: string;
  sort_order: number | null;
  category_ids: string | null;
}

export async function listVariantTypes(category?: CategoryId): Promise<VariantType[]> {
  const rows = await readAll<VariantTypeRow>(
    'SELECT code, name, sort_order, category_ids FROM variant_types ORDER BY sort_order',
  );
  return rows
    .map(({ code, name, sort_order, category_ids }) => ({
      code,
      name,
      sortOrder: sort_order,
      categoryIds: parseJsonArray(category_ids) as CategoryId[] | null,
    }))
    .filter(({ categoryIds }) => !category || !categoryIds || categoryIds.includes(category));
}

let loading: Promise<void> | undefined;

/** Reads the table again. */
export function refreshVariantTypes(): Promise<void> {
  const load = listVariantTypes().then(setVariantTypes);
  loading = load;
  load.catch(() => {
    if (loading === load) loading = undefined;
  });
  return load;
}

/** To be awaited before printings are read, so that they come in the catalogue's order. */
export const ensureVariantTypes = (): Promise<void> => loading ?? refreshVariantTypes();

// Thousands of items share a few dozen lists of printings.
let sorted = new Map<string, readonly VariantCode[]>();
let sortedVersion = 0;

/** An item's printings, in printing order. */
export function variantsOf(text: string | null): readonly VariantCode[] {
  if (sortedVersion !== getVariantTypesVersion()) {
    sorted = new Map();
    sortedVersion = getVariantTypesVersion();
  }
  const key = text ?? '';
  let codes = sorted.get(key);
  if (!codes) sorted.set(key, (codes = sortVariantCodes(strings(text))));
  return codes;
}
