import { useMemo, useState } from 'react';
import type { FilterSheetRequest } from '@app/lib/sheets/filter';
import type { CardFilter } from '@app/lib/cardFilter';
import {
  chooseOnly,
  setFilterSelection,
  toggleRarityChip,
  variantModeOf,
  withPrintingMode,
  type PrintingMode,
} from '@app/lib/cardFilter/selection';
import { withValueRange, type ValueRange } from '@app/lib/cardFilter/valueRange';

/** Each works on the latest filter, so that quick presses add up. */
export interface FilterChanges {
  toggle: (attribute: string, value: string) => void;
  toggleRarity: (name: string, present: ReadonlySet<string>) => void;
  choose: (attribute: string, value: string | undefined) => void;
  setMode: (mode: PrintingMode) => void;
  setRange: (range: ValueRange | null) => void;
  reset: () => void;
}

const NO_FILTER: CardFilter = {};

/**
 * The filter that is being put together: the list's own when the sheet opens, and nobody else's until it is applied.
 * The last request is held, so that the sheet still has its content while it leaves.
 */
export function useWorkingFilter(request: FilterSheetRequest | null) {
  const [held, hold] = useState<FilterSheetRequest | null>(null);
  const [filter, setFilter] = useState(NO_FILTER);
  // Counts while no printing is picked.
  const [mode, setMode] = useState<PrintingMode>('printed');
  if (request && request !== held) {
    hold(request);
    if (request.seq !== held?.seq) {
      setFilter(request.filter);
      setMode(variantModeOf(request.filter) ?? 'printed');
    }
  }

  const changes = useMemo<FilterChanges>(
    () => ({
      toggle: (attribute, value) => setFilter((filter) => setFilterSelection(attribute, value, filter)),
      toggleRarity: (name, present) => setFilter((filter) => toggleRarityChip(filter, name, present)),
      choose: (attribute, value) => setFilter((filter) => chooseOnly(filter, attribute, value)),
      setMode(mode) {
        setMode(mode);
        setFilter((filter) => withPrintingMode(filter, mode));
      },
      setRange: (range) => setFilter((filter) => withValueRange(filter, range)),
      reset() {
        setMode('printed');
        setFilter(NO_FILTER);
      },
    }),
    [],
  );
  return { held, filter, mode: variantModeOf(filter) ?? mode, changes };
}
