/*
 * Asks in a modal form for a watchlist's name and its privacy, and hands both to the caller
 * without storing anything itself. The outer component counts the openings and uses the count as
 * the form's key, so each opening starts from the initial values that it is given.
 */
import { useRef, useState } from 'react';
import { ListFormActions, ListFormModal, ListFormOptions, PrivateRow } from '@app/components/lists/ListForm';
import { dialogStyles } from '@app/components/ui/Modal';
import { TextField } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { classNames } from '@app/utils/classNames';
import styles from './watchlists.module.css';

/**
 * The picker's field for a new watchlist takes its limit from here too.
 */
export const WATCHLIST_NAME_MAX = 30;

interface Props {
  visible: boolean;
  title: string;
  initialName?: string;
  /** Null where it isn't known yet; then it can't be changed. */
  initialPrivate?: boolean | null;
  /** Called once at most for each opening. Closing the dialog is left to the caller. */
  onSubmit: (name: string, isPrivate: boolean) => void;
  onDismiss: () => void;
}

/** Names a watchlist and says who may see it. */
export function WatchlistNameDialog({ visible, title, onDismiss, ...body }: Props) {
  const [openings, setOpenings] = useState(0);
  const [wasVisible, setWasVisible] = useState(false);
  // State that is set while rendering makes React render again before the children, so a new
  // opening doesn't start with the old form. Closing leaves the count, and with it the form, as it
  // is.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setOpenings(openings + 1);
  }
  return (
    <ListFormModal
      visible={visible}
      onDismiss={onDismiss}
      title={title}
      contentClassName={classNames(dialogStyles.content, dialogStyles.contentFirst, styles.dialog)}
    >
      <Body key={openings} {...body} onDismiss={onDismiss} />
    </ListFormModal>
  );
}

function Body({
  initialName = '',
  initialPrivate = false,
  onSubmit,
  onDismiss,
}: Omit<Props, 'visible' | 'title'>) {
  const { t } = useTranslation();
  const [name, setName] = useState(initialName);
  const [choice, setChoice] = useState<boolean>();
  // An unknown setting (null) counts as false here and in the comparison in save, so it is no
  // change by itself.
  const isPrivate = choice ?? initialPrivate ?? false;
  const wanted = name.trim();

  const isDone = useRef(false);
  function save() {
    const isChange = wanted !== initialName || isPrivate !== (initialPrivate ?? false);
    // The network is asked last and only for a change: an unchanged name and setting pass offline
    // too. A refusal leaves isDone false, so another try is possible.
    if (!wanted || isDone.current || (isChange && !onlineOrRefuse())) return;
    isDone.current = true;
    onSubmit(wanted, isPrivate);
  }

  return (
    <>
      <TextField
        label={t('components.watchlist.nameLabel')}
        value={name}
        onChangeText={setName}
        maxLength={WATCHLIST_NAME_MAX}
        enterKeyHint="done"
        onSubmit={save}
        autoFocus
      />
      <ListFormOptions>
        <PrivateRow
          title={t('components.watchlist.private')}
          description={t('components.watchlist.privateDescription')}
          isPrivate={isPrivate}
          disabled={initialPrivate === null}
          onToggle={() => setChoice(!isPrivate)}
        />
      </ListFormOptions>
      <ListFormActions onCancel={onDismiss} onSave={save} saveDisabled={!wanted} />
    </>
  );
}
