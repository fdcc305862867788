import { createList } from '@app/actions/collectionActions';
import { IconButton } from '@app/components/ui/IconButton';
import { useOpenings } from '@app/components/ui/Modal/useOpenings';
import { useTranslation } from '@app/lib/i18n';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { logCollectionCreated } from '@app/utils/analytics';
import { ListDialog } from './ListDialog';

/** What a button needs that makes a new list. The caller has to render the dialog. */
export function useListAdd() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const { opening, visible, open, close } = useOpenings();
  return {
    title: t('components.listAddModal.title'),
    open,
    dialog: opening > 0 && (
      <ListDialog
        // Each opening and each user has a form of their own, so that nothing of one ends up in the next.
        key={`${opening} ${uid}`}
        visible={visible}
        hideModal={close}
        ns="listAddModal"
        onSave={({ name = '', ...fields }) => {
          dispatch(createList({ name, ...fields }));
          logCollectionCreated();
        }}
      />
    ),
  };
}

interface Props {
  iconSize?: number;
}

/** The button that makes a new list, and the dialog behind it. */
export function ListAddModal({ iconSize = 28 }: Props) {
  const { title, open, dialog } = useListAdd();
  return (
    <>
      <IconButton
        icon="plus"
        size={iconSize}
        accessibilityLabel={title}
        aria-haspopup="dialog"
        onPress={open}
      />
      {dialog}
    </>
  );
}
