/*
 * Holds the state of one entry's form and turns it into a dispatched `editRows`. The form is
 * filled once, from the row or from the request's defaults, and is then changed only through
 * `change`. `commit` validates it, builds the write with `buildRowWrite`, and asks for the network
 * and the user data only where the write needs them. `commit` and `remove` share one flag, so that
 * at most one of them goes through. Both return false when nothing was done, which tells the
 * caller to keep the sheet open.
 */
import { useRef, useState } from 'react';
import { editRows } from '@app/actions/collectionActions';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { initialLanguage, storedLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import { collectionVariantCodes, NO_PRINTING_VARIANT } from '@app/lib/catalog/variantTypes';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import type { EntrySheetRequest } from '@app/lib/sheets/entry';
import { onlineOrRefuse } from '@app/lib/network';
import { isCondition } from '@app/lib/userData/fields';
import type { CollectionRow } from '@app/lib/userData/records';
import { userDataReadyOrRefuse } from '@app/store/sync/pipeline';
import { applyRowWrite, newClientId, sameRow } from '@app/store/sync/collectionRows';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { localToday } from '@app/utils/calendarDates';
import {
  buildRowWrite,
  initialFormState,
  rowPurchaseOf,
  validateFixed,
  validateGrade,
  validateModifier,
  type CollectionEntryForm,
  type EntryFormDefaults,
  type GradeError,
  type ValueError,
} from './entryForm';

interface EntryErrors {
  fixed: ValueError | null;
  modifier: ValueError | null;
  purchase: ValueError | null;
  grade: GradeError | null;
}

const NO_ERRORS: EntryErrors = { fixed: null, modifier: null, purchase: null, grade: null };

export interface EntrySubject {
  request: EntrySheetRequest;
  item: CatalogItem | undefined;
  /** The edited entry, as long as there is one. */
  row: CollectionRow | undefined;
}

/**
 * The entry on its way from what it was when the sheet opened to what is saved. Changes that reach the entry meanwhile
 * leave what was typed alone.
 */
export function useEntryForm({ request, item, row }: EntrySubject) {
  const dispatch = useAppDispatch();
  const displayCurrency = useAppState(({ loginReducer }) => loginReducer.currency.code);
  const languages = categoryLanguages(item?.categoryId);
  // Also false while the item is unknown: grades then go unchecked, and `commit` has to put the
  // row's condition back itself.
  const isCard = item !== undefined && conditionApplies(item);

  const [today] = useState(localToday);
  // The row as first rendered, kept beside the live `row`. Language, grade and purchase are
  // compared with it, so that only what was changed here is written, and not what another device
  // changed meanwhile.
  const [seed] = useState(row);
  const [start] = useState(() => initialFormState(row ?? null, defaultsOf(request, item, displayCurrency)));
  const [form, setForm] = useState(start);
  const [errors, setErrors] = useState(NO_ERRORS);
  // A ref and not state, since a second press can come before the next render and must already see
  // it.
  const isCommitted = useRef(false);

  // Builds on the latest state, so several patches within one event don't overwrite each other.
  const change = (patch: Partial<CollectionEntryForm>) => setForm((last) => ({ ...last, ...patch }));
  const setError = (found: Partial<EntryErrors>) => setErrors((last) => ({ ...last, ...found }));

  // Checks only the kind of value that is switched on: with `kind` 'fixed', a leftover "abc" in
  // `modifierText` doesn't block saving. All errors are replaced at once, so old ones vanish.
  function isValid(): boolean {
    const isValued = (kind: CollectionEntryForm['kind']) => form.overrideOn && form.kind === kind;
    const found: EntryErrors = {
      fixed: isValued('fixed') ? validateFixed(form.fixedText) : null,
      modifier: isValued('modifier') ? validateModifier(form.modifierText) : null,
      purchase: COST_BASIS_SOLD_ENABLED ? validateFixed(form.purchaseText) : null,
      grade: isCard ? validateGrade(form) : null,
    };
    setErrors(found);
    return Object.values(found).every((error) => error === null);
  }

  /** True when the sheet has done its work. Silent, nobody is told, not even that nothing has changed. */
  function commit(listId: string | undefined, { silent = false } = {}): boolean {
    // Adding needs the catalogue's item, editing only the row, which may have been removed while
    // the sheet was open.
    const isThere = request.mode === 'add' ? item !== undefined : row !== undefined;
    if (!listId || !isThere || isCommitted.current || !isValid()) return false;
    const write = buildRowWrite(form, {
      clientId: row?.clientId ?? newClientId(),
      itemId: request.itemId,
      isCard,
      item: item ?? null,
      categoryLanguages: languages,
      ...(seed && { seededLanguage: seed.language, seededGrade: seed.grade }),
      purchase: COST_BASIS_SOLD_ENABLED ? { seeded: seed ? rowPurchaseOf(seed) : null } : undefined,
    });
    // Whether it has conditions at all only the catalogue could tell.
    if (!item && row) write.condition = row.condition;
    // Compares with the live row, as it would be after the write. Saving an untouched entry
    // therefore works offline.
    const isChange = !row || !sameRow(row, applyRowWrite(row, listId, write));
    if (isChange && !onlineOrRefuse()) return false;
    // Only more copies need the user data: going from 2 to 3 asks for it, from 3 to 2 doesn't. A
    // new entry counts from 0.
    if (write.quantity > (row?.quantity ?? 0) && !userDataReadyOrRefuse()) return false;

    // Set after the last refusal, so that a refused save can be tried again.
    isCommitted.current = true;
    if (isChange || !silent) dispatch(editRows(listId, [write], { silent }));
    return true;
  }

  // Writes a quantity of 0 with the row's own variant and condition, since the form may hold
  // unsaved changes to them.
  function remove(): boolean {
    if (!row || isCommitted.current || !onlineOrRefuse()) return false;
    isCommitted.current = true;
    const { clientId, itemId, variant, condition } = row;
    dispatch(editRows(row.listId, [{ clientId, itemId, variant, condition, quantity: 0 }]));
    return true;
  }

  return {
    form,
    change,
    errors,
    setError,
    isCard,
    languages,
    /** The choice of languages goes on offering the one that the form began with. */
    startLanguage: start.language,
    today,
    commit,
    remove,
  };
}

export type EntryEditor = ReturnType<typeof useEntryForm>;

function defaultsOf(
  request: EntrySheetRequest,
  item: CatalogItem | undefined,
  displayCurrency: string,
): EntryFormDefaults {
  const { seq } = request;
  // When editing, `initialFormState` takes these three from the row. They only fill a form that
  // has none.
  if (request.mode === 'edit') return { seq, displayCurrency, variant: '', condition: 'NM', language: null };
  const languages = categoryLanguages(item?.categoryId);
  const { variant, condition, language } = request;
  // An undefined `language` means that the request names none, and the initial one is worked out.
  // Null is a choice, the category's default, and is kept.
  return {
    seq,
    displayCurrency,
    variant: variant ?? collectionVariantCodes(item)[0] ?? NO_PRINTING_VARIANT,
    condition: isCondition(condition) ? condition : 'NM',
    language: language === undefined ? storedLanguage(languages, initialLanguage(item, languages)) : language,
  };
}
