import { useState } from 'react';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { useItem } from '@app/lib/catalog/hooks';
import type { EntrySheetOpening } from '@app/lib/sheets/entry';
import { useTranslation } from '@app/lib/i18n';
import { useCardRows } from '@app/lib/userData/hooks';
import { EntryEditor } from './EntryEditor';

/** Adds one entry to a list with all that can be said of it, or changes or removes one. */
export default function CollectionEntrySheet(props: HostedSheetProps<EntrySheetOpening>) {
  const { t } = useTranslation();
  const mode = props.request?.mode === 'edit' ? 'edit' : 'add';
  return (
    <HostedSheet
      {...props}
      Content={Entry}
      accessibilityLabel={t(`components.collectionEntry.${mode}Title`)}
      testID="collection-entry-sheet"
    />
  );
}

/** Waits for what the form begins with. From then on the form stays, whatever becomes of that. */
function Entry({ request, close }: SheetContentProps<EntrySheetOpening>) {
  const { item, loading } = useItem(request.itemId);
  const rows = useCardRows(request.itemId);
  const row =
    request.mode === 'edit' ? rows.find(({ clientId }) => clientId === request.clientId) : undefined;
  const isKnown = request.mode === 'add' ? item !== undefined : row !== undefined && (item || !loading);
  const [hasBegun, setBegun] = useState(false);
  if (isKnown && !hasBegun) setBegun(true);
  return hasBegun && <EntryEditor request={request} item={item} row={row} close={close} />;
}
