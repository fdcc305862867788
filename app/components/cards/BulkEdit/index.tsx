import { useOpenings } from '@app/components/ui/Modal/useOpenings';
import { BulkActionBar } from './BulkActionBar';
import { BulkEditModal, type BulkSource } from './BulkEditModal';

/** The actions on the cards that are selected in a list: a toolbar, and the dialog that it opens. */
export function BulkEdit(source: BulkSource) {
  const { opening, visible, open, close } = useOpenings();
  return (
    <>
      <BulkActionBar onBulkEdit={open} />
      {opening > 0 && <BulkEditModal key={opening} {...source} visible={visible} onHide={close} />}
    </>
  );
}
