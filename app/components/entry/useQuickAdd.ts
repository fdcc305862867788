import { useRef, useState } from 'react';
import { editRows, incrementCardAddedCount, setSelectedListId } from '@app/actions/collectionActions';
import type { QuickAddRequest } from '@app/lib/sheets/quickAdd';
import { useTargetList } from '@app/components/lists/useTargetList';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { collectionVariantCodes, type VariantCode } from '@app/lib/catalog/variantTypes';
import { onlineOrRefuse } from '@app/lib/network';
import { useCardRows } from '@app/lib/userData/hooks';
import { plainVersionOf, stepperCounts, type PlainVersion } from '@app/lib/userData/plainCopies';
import { resolveAlias } from '@app/store/sync/keys';
import { isTempId } from '@app/store/sync/pending';
import { userDataReadyOrRefuse } from '@app/store/sync/pipeline';
import { plainRowWrite } from '@app/store/sync/collectionRows';
import { useAppDispatch, useAppState } from '@app/store/useAppState';

type Quantities = ReadonlyMap<VariantCode, number>;

interface Draft {
  /** The number of the sheet's request that the choice belongs to. */
  seq: number | undefined;
  pickedList?: string;
  /** Made for one list: they mean nothing for another, which holds other copies. */
  edits: { listId: string; quantities: Quantities };
  /** Lists that were made for this card. */
  created: readonly string[];
}

const NOTHING: Quantities = new Map();
const ANY_VERSION: PlainVersion = { condition: null, language: null };

const freshDraft = (seq: number | undefined): Draft => ({
  seq,
  edits: { listId: '', quantities: NOTHING },
  created: [],
});

/** How many plain copies of each printing a list is to hold, until that is saved in one go. */
export function useQuickAdd(request: QuickAddRequest | null, item: CatalogItem | undefined) {
  const dispatch = useAppDispatch();
  const aliases = useAppState(({ tempReducer }) => tempReducer.idAliases);
  const resolve = (id: string) => resolveAlias(aliases, id);

  const [draft, setDraft] = useState(() => freshDraft(request?.seq));
  if (request && request.seq !== draft.seq) setDraft(freshDraft(request.seq));

  const rows = useCardRows(request?.itemId ?? '');
  const list = useTargetList(draft.pickedList ?? request?.listId);
  const version = item ? plainVersionOf(item) : ANY_VERSION;
  const counts = stepperCounts(rows, list?.id, version);
  const plainCount = (variant: VariantCode) => counts.plain.get(variant) ?? 0;

  const isForList = list !== undefined && resolve(draft.edits.listId) === list.id;
  const quantities = isForList || !list ? draft.edits.quantities : NOTHING;
  const printings = collectionVariantCodes(item);
  const edited = printings.filter(
    (variant) => (quantities.get(variant) ?? plainCount(variant)) !== plainCount(variant),
  );

  const committed = useRef<number>(undefined);

  return {
    rows,
    list,
    printings,
    isDirty: edited.length > 0,
    otherCount: (variant: VariantCode) => counts.other.get(variant) ?? 0,
    quantityOf: (variant: VariantCode) => quantities.get(variant) ?? plainCount(variant),

    setQuantity(variant: VariantCode, quantity: number) {
      const changed = new Map(quantities).set(variant, quantity);
      // No change any more, also once another device has added copies.
      if (quantity === plainCount(variant)) changed.delete(variant);
      setDraft({ ...draft, edits: { listId: list?.id ?? '', quantities: changed } });
    },

    /** Takes along only what means the same in the other list. */
    pickList(listId: string) {
      const there = stepperCounts(rows, resolve(listId), version).plain;
      const kept = edited.filter((variant) => (there.get(variant) ?? 0) === plainCount(variant));
      const edits = {
        listId,
        quantities: new Map(kept.map((variant) => [variant, quantities.get(variant)!])),
      };
      setDraft({ ...draft, pickedList: listId, edits });
      dispatch(setSelectedListId(listId));
    },

    listCreated: (listId: string) => setDraft((last) => ({ ...last, created: [...last.created, listId] })),

    /** False when the sheet has to stay open. There must be a list. */
    commit(): boolean {
      if (!request || !item || !list || committed.current === request.seq) return false;
      const raises = edited.some((variant) => quantities.get(variant)! > plainCount(variant));
      if (edited.length > 0 && !onlineOrRefuse()) return false;
      // A list that this device has just made can't be missing anything.
      if (raises && !isTempId(list.id) && !userDataReadyOrRefuse()) return false;
      committed.current = request.seq;
      const { condition, language } = version;
      const writes = edited.map((variant) => ({
        ...plainRowWrite(list.id, request.itemId, variant, condition, language, quantities.get(variant)!),
        isCountedOn: true,
      }));
      if (writes.length > 0) dispatch(editRows(list.id, writes));
      if (raises && draft.created.some((id) => resolve(id) === list.id)) dispatch(incrementCardAddedCount(1));
      return true;
    },
  };
}
