import { createContext, useContext, useEffect, useRef, useState, type ReactNode } from 'react';
import { keyboard } from '@platform/keyboard';
import { DiscardDialog } from '@app/components/ui/DiscardDialog';
import { ListFormActions, ListFormFields, ListFormModal } from '@app/components/lists/ListForm';
import { dialogStyles } from '@app/components/ui/Modal';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { notify } from '@app/lib/notices';
import { resolveStoredImageUrl } from '@app/lib/storedImage';
import { useListIndex } from '@app/lib/userData/hooks';
import { useSessionPending } from '@app/lib/userData/joinHooks';
import type { ListRecord } from '@app/lib/userData/records';
import { removeListImage, uploadListImage } from '@app/services/listImages';
import { useAppState } from '@app/store/useAppState';
import { classNames } from '@app/utils/classNames';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './ListDialog.module.css';
import { usePickedPhoto } from './usePickedPhoto';

type Fields = Pick<ListRecord, 'name' | 'description' | 'isPrivate'>;

/** The fields that the user has changed. All others stay as they are. */
type ListChanges = Partial<Fields & Pick<ListRecord, 'image'>>;

interface OpenForm {
  /** Closes the form, unless something was changed that isn't saved. */
  closeIfUnchanged: () => void;
  /** Closes the form, and drops unsaved changes. */
  close: () => void;
}

const OpenFormContext = createContext<OpenForm>({ closeIfUnchanged() {}, close() {} });

/** Lets the children of a `ListDialog` close it. */
export const useOpenForm = () => useContext(OpenFormContext);

interface Props {
  visible: boolean;
  hideModal: () => void;
  /** The dialog's own texts. */
  ns: 'listAddModal' | 'listEditModal';
  /** The list that is edited, as it is now; a new one begins empty. */
  list?: ListRecord;
  onSave: (changes: ListChanges) => void;
  /** Beneath the form. */
  children?: ReactNode;
}

/** A list's name, description, cover and privacy. It begins with what the list had when it was first drawn. */
export function ListDialog({ visible, hideModal, ns, list, onSave, children }: Props) {
  const { t } = useTranslation();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const isSigningIn = useSessionPending();
  const { byId } = useListIndex();

  const [before] = useState<Fields & Pick<ListRecord, 'image'>>(
    () => list ?? { name: '', description: '', image: '', isPrivate: false },
  );
  const [changes, setChanges] = useState<Partial<Fields>>({});
  const { name, description, isPrivate } = { ...before, ...changes };
  const [nameError, setNameError] = useState<'' | 'required' | 'unique'>('');
  const { photo, address, pick } = usePickedPhoto();
  const [isSaving, setSaving] = useState(false);
  const [isAsking, setAsking] = useState(false);

  function change<Field extends keyof Fields>(field: Field, value: Fields[Field]) {
    const { [field]: _, ...others } = changes;
    setChanges(value === before[field] ? (others as Partial<Fields>) : { ...changes, [field]: value });
  }

  // An upload or an export that ends late asks this, since the form may be closed or show another list by then.
  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = visible;
    return () => void (isOpen.current = false);
  }, [visible]);
  const isChanged = photo !== undefined || Object.keys(changes).length > 0;
  const wasChanged = useRef(false);
  useEffect(() => void (wasChanged.current = isChanged), [isChanged]);

  function close() {
    isOpen.current = false;
    keyboard.hide();
    // An upload may end while the user is being asked.
    setAsking(false);
    hideModal();
  }

  function leave() {
    if (!isChanged) return close();
    keyboard.hide();
    setAsking(true);
  }

  const saving = useRef(false);
  async function save() {
    if (saving.current) return;
    if (!name.trim()) return setNameError('required');
    const isTaken = [...byId.values()].some((other) => other.name === name && other.id !== list?.id);
    if (isTaken) return setNameError('unique');
    if (isSigningIn) return notify({ messageKey: 'toasts:auth.signingIn' });
    if (!onlineOrRefuse()) return;
    saving.current = true;
    setSaving(true);
    try {
      const image = photo && uid ? await upload(uid, photo) : undefined;
      if (isOpen.current) {
        // When the upload fails, a new list isn't made yet, while the other changes of an old one are saved.
        if (image === null && !list) return;
        onSave({ ...changes, ...(image && { image }) });
        close();
      } else if (uid && image) removeListImage(uid, image);
    } finally {
      saving.current = false;
      setSaving(false);
    }
  }

  async function upload(userId: string, cover: File): Promise<string | null> {
    try {
      return await uploadListImage(userId, cover);
    } catch (error) {
      recordErrorOnce(error);
      if (isOpen.current) notify({ messageKey: 'toasts:collection.imageUploadFailed' }, 'error');
      return null;
    }
  }

  function closeIfUnchanged() {
    if (isOpen.current && !wasChanged.current) close();
  }

  return (
    <>
      <ListFormModal
        visible={visible}
        onDismiss={leave}
        showCloseButton
        scrollable
        title={t(`components.${ns}.title`)}
        contentClassName={classNames(dialogStyles.content, dialogStyles.contentFirst, styles.form)}
      >
        <ListFormFields
          ns={ns}
          name={name}
          nameError={nameError}
          onChangeName={(text) => {
            change('name', text);
            setNameError('');
          }}
          description={description}
          onChangeDescription={(text) => change('description', text)}
          onSubmit={() => void save()}
          imageUri={address ?? resolveStoredImageUrl(before.image)}
          onPickImage={() => void pick()}
          isPrivate={isPrivate}
          onTogglePrivate={() => change('isPrivate', !isPrivate)}
        />
        <ListFormActions onCancel={leave} onSave={() => void save()} saving={isSaving} />
        <OpenFormContext value={{ close, closeIfUnchanged }}>{children}</OpenFormContext>
      </ListFormModal>
      <DiscardDialog visible={isAsking} onKeep={() => setAsking(false)} onDiscard={close} />
    </>
  );
}
