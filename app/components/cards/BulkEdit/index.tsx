import { useState } from 'react';
import { BulkActionBar } from './BulkActionBar';
import { BulkEditModal, type BulkSource } from './BulkEditModal';

/** What can be done with the cards that are selected in a list: a bar, and the dialog behind it. */
export function BulkEdit(source: BulkSource) {
  const [openings, setOpenings] = useState(0);
  const [visible, setVisible] = useState(false);
  return (
    <>
      <BulkActionBar
        onBulkEdit={() => {
          setOpenings(openings + 1);
          setVisible(true);
        }}
      />
      {openings > 0 && (
        <BulkEditModal key={openings} {...source} visible={visible} onHide={() => setVisible(false)} />
      )}
    </>
  );
}
