import { useEffect, useRef, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { BottomSheetCustom, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { useItem } from '@app/lib/catalog/hooks';
import type { EntrySheetOpening, EntrySheetRequest } from '@app/lib/sheets/entry';
import { useTranslation } from '@app/lib/i18n';
import { useCardRows } from '@app/lib/userData/hooks';
import { EntryEditor } from './EntryEditor';

/** Adds one entry to a list with all that can be said of it, or changes or removes one. */
export default function CollectionEntrySheet({ request, onClose }: HostedSheetProps<EntrySheetOpening>) {
  const { t } = useTranslation();
  const sheet = useRef<BottomSheetHandle>(null);

  // Another entry may be asked for while the sheet is on its way out.
  const seq = request?.seq;
  useEffect(() => {
    if (seq !== undefined) sheet.current?.snapToIndex(0);
  }, [seq]);

  const close = () => {
    keyboard.dismiss();
    sheet.current?.close();
  };
  return (
    <BottomSheetCustom
      ref={sheet}
      index={request ? 0 : -1}
      onChange={(index) => index < 0 && onClose()}
      accessibilityLabel={t(`components.collectionEntry.${request?.mode === 'edit' ? 'edit' : 'add'}Title`)}
      testID="collection-entry-sheet"
    >
      {request && <Entry key={request.seq} request={request} close={close} />}
    </BottomSheetCustom>
  );
}

/** Waits for what the form begins with. From then on the form stays, whatever becomes of that. */
function Entry({ request, close }: { request: EntrySheetRequest; close: () => void }) {
  const { item, loading } = useItem(request.itemId);
  const rows = useCardRows(request.itemId);
  const row =
    request.mode === 'edit' ? rows.find(({ clientId }) => clientId === request.clientId) : undefined;
  const isKnown = request.mode === 'add' ? item !== undefined : row !== undefined && (item || !loading);
  const [hasBegun, setBegun] = useState(false);
  if (isKnown && !hasBegun) setBegun(true);
  return hasBegun && <EntryEditor request={request} item={item} row={row} close={close} />;
}
