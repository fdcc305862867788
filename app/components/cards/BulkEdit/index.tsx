import { useOpenings } from '@app/components/ui/Modal/useOpenings';
import { BulkActionBar } from './BulkActionBar';
import { BulkEditModal, type BulkSource } from './BulkEditModal';

/** What can be done with the cards that are selected in a list: a bar, and the dialog behind it. */
export function BulkEdit(source: BulkSource) {
  const { opening, visible, open, close } = useOpenings();
  return (
    <>
      <BulkActionBar onBulkEdit={open} />
      {opening > 0 && <BulkEditModal key={opening} {...source} visible={visible} onHide={close} />}
    </>
  );
}
