import { useEffect, useId, useRef, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { createList } from '@app/actions/collectionActions';
import { Button } from '@app/components/ui/Button';
import { DiscardDialog } from '@app/components/ui/DiscardDialog';
import { IconButton } from '@app/components/ui/IconButton';
import {
  listFormContainerStyle,
  ListFormActions,
  ListFormFields,
  ListFormTitle,
} from '@app/components/lists/ListForm';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { useListIndex } from '@app/lib/userData/hooks';
import { useSessionPending } from '@app/lib/userData/joinHooks';
import { removeListImage, uploadListImage } from '@app/services/listImages';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { logCollectionCreated } from '@app/utils/analytics';
import { classNames } from '@app/utils/classNames';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './ListAdd.module.css';
import { usePickedPhoto } from './usePickedPhoto';

interface ButtonProps {
  iconSize?: number;
  /** Says in words what it does, where it is the one thing to do. */
  labelled?: boolean;
}

/** The button that makes a new list, and the dialog behind it. */
export function ListAddModal({ iconSize = 28, labelled }: ButtonProps) {
  const { t } = useTranslation();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const [visible, setVisible] = useState(false);
  const [openings, setOpenings] = useState(0);
  const title = t('components.listAddModal.title');
  const open = () => {
    setOpenings(openings + 1);
    setVisible(true);
  };
  return (
    <>
      {labelled ? (
        <Button mode="contained" onPress={open}>
          {title}
        </Button>
      ) : (
        <IconButton
          icon="plus"
          size={iconSize}
          accessibilityLabel={title}
          aria-haspopup="dialog"
          onPress={open}
        />
      )}
      {openings > 0 && (
        // Each opening and each user has a form of their own, so that nothing of one ends up in the next.
        <ModalChild key={`${openings} ${uid}`} visible={visible} hideModal={() => setVisible(false)} />
      )}
    </>
  );
}

interface Props {
  visible: boolean;
  hideModal: () => void;
}

export function ModalChild({ visible, hideModal }: Props) {
  const { t } = useTranslation();
  const titleId = useId();
  const dispatch = useAppDispatch();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const isSigningIn = useSessionPending();
  const { byId } = useListIndex();

  const [name, setName] = useState('');
  const [nameError, setNameError] = useState<'' | 'required' | 'unique'>('');
  const [description, setDescription] = useState('');
  const [isPrivate, setPrivate] = useState(false);
  const { photo, address, pick } = usePickedPhoto();
  const [isSaving, setSaving] = useState(false);
  const [isAsking, setAsking] = useState(false);

  // What the upload of a photo is asked once it has ended: nobody wants the list of a form that has gone.
  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = visible;
    return () => void (isOpen.current = false);
  }, [visible]);

  function close() {
    isOpen.current = false;
    keyboard.dismiss();
    // An upload may end while the user is being asked.
    setAsking(false);
    hideModal();
  }

  function leave() {
    if (!name && !description && !photo && !isPrivate) return close();
    keyboard.dismiss();
    setAsking(true);
  }

  const saving = useRef(false);
  async function saveList() {
    if (saving.current) return;
    if (!name) return setNameError('required');
    if ([...byId.values()].some((list) => list.name === name)) return setNameError('unique');
    if (isSigningIn) return notify({ messageKey: 'toasts:auth.signingIn' });
    saving.current = true;
    setSaving(true);
    try {
      const image = photo && uid ? await uploadListImage(uid, photo) : '';
      if (isOpen.current) {
        dispatch(createList({ name, description, image, isPrivate }));
        logCollectionCreated();
        close();
      } else if (uid) removeListImage(uid, image);
    } catch (error) {
      recordErrorOnce(error);
      if (isOpen.current) notify({ messageKey: 'toasts:collection.imageUploadFailed' }, 'error');
    } finally {
      saving.current = false;
      setSaving(false);
    }
  }

  return (
    <>
      <Modal
        visible={visible}
        onDismiss={leave}
        showCloseButton
        scrollable
        aria-labelledby={titleId}
        style={listFormContainerStyle}
      >
        <div className={classNames(dialogStyles.content, dialogStyles.contentFirst, styles.form)}>
          <ListFormTitle title={t('components.listAddModal.title')} id={titleId} />
          <ListFormFields
            ns="listAddModal"
            name={name}
            nameError={nameError}
            onChangeName={(text) => {
              setName(text);
              setNameError('');
            }}
            description={description}
            onChangeDescription={setDescription}
            onSubmit={() => void saveList()}
            imageUri={address}
            onPickImage={() => void pick()}
            isPrivate={isPrivate}
            onTogglePrivate={() => setPrivate(!isPrivate)}
          />
          <ListFormActions onCancel={leave} onSave={() => void saveList()} saving={isSaving} />
        </div>
      </Modal>
      <DiscardDialog visible={isAsking} onKeep={() => setAsking(false)} onDiscard={close} />
    </>
  );
}
