/*
 * Asks for a username in a dialog, either as a first choice that has to be made or as a change
 * that can be cancelled. The modal supplies the frame and the form inside it holds the state,
 * through useUsernameForm. A save that succeeds and a cancel both end in onHide, and the parent
 * then has to set visible to false.
 */
import { useId } from 'react';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import { IconButton } from '@app/components/ui/IconButton';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import styles from './profile.module.css';
import { useUsernameForm, USERNAME_MAX } from './useUsernameForm';

interface Props {
  visible: boolean;
  /** Without it the user has to choose a name. */
  dismissable?: boolean;
  /** The name is chosen, or the user has changed their mind. */
  onHide: () => void;
}

export function UsernameChangeModal({ visible, dismissable = false, onHide }: Props) {
  // Made here because both sides need it: the modal names itself by this id, and the form puts it
  // on its heading.
  const titleId = useId();
  return (
    <Modal
      visible={visible}
      dismissable={dismissable}
      onDismiss={onHide}
      scrollable
      aria-labelledby={titleId}
    >
      <UsernameForm titleId={titleId} dismissable={dismissable} onHide={onHide} />
    </Modal>
  );
}

/** Begins anew each time the dialog opens. */
export function UsernameForm({ titleId, dismissable, onHide }: Omit<Props, 'visible'> & { titleId: string }) {
  const { t } = useTranslation();
  const text = (name: string) => t(`components.usernameChangeModal.${name}`);
  // An empty username means none has been chosen yet, which makes the heading ask to choose one
  // instead of changing it.
  const hasName = useAppState(({ loginReducer }) => loginReducer.username !== '');
  // The hook owns the text, its error and the saving state; the form only displays them and calls
  // submit.
  const { value, setValue, errorMessage, saving, submit } = useUsernameForm();
  // Ties the rules below the field to its input, so that a screen reader reads them as its
  // description.
  const rulesId = useId();

  // Shared by the keyboard's done key and the button, so both take the same path.
  async function save() {
    // The dialog closes only when submit yields a truthy result. Otherwise it stays open with the
    // typed name, and the field shows whatever errorMessage holds.
    if (await submit()) onHide();
  }

  return (
    <>
      <CustomText as="h2" variant="title" id={titleId} className={styles.title}>
        {text(hasName ? 'changeUsername' : 'chooseUsername')}
      </CustomText>
      <div className={dialogStyles.content}>
        <TextField
          label={text('newUsername')}
          value={value}
          onChangeText={setValue}
          maxLength={USERNAME_MAX}
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          autoFocus
          enterKeyHint="done"
          error={errorMessage}
          aria-describedby={rulesId}
          button={
            value && (
              <IconButton
                icon="close-circle"
                size={20}
                accessibilityLabel={text('clearUsername')}
                onPress={() => setValue('')}
              />
            )
          }
          onSubmit={() => void save()}
        />
        <CustomText as="p" variant="bodySmall" id={rulesId} className={styles.rules}>
          {text('alphanumericAllowed')}
          <br />
          {text('canEditLater')}
        </CustomText>
        <ActionRow className={styles.buttons}>
          {dismissable && (
            <Button mode="outlined" onPress={onHide}>
              {t('buttons.cancel')}
            </Button>
          )}
          <Button mode="contained" loading={saving} onPress={() => void save()}>
            {text('letsGo')}
          </Button>
        </ActionRow>
      </div>
    </>
  );
}
