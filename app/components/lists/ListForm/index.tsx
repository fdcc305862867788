/*
 * Draws the parts that dialogs about lists are built from: a modal with its title, the fields of a
 * list, and the row with Cancel and Save. None of them keeps what the user enters. Values come in
 * as props, and typing, picking an image or switching privacy goes back out through callbacks. The
 * owner therefore also does the validation and hands the outcome back as an error code, which the
 * fields turn into a text.
 */
import { useId, useRef, type ComponentProps, type CSSProperties } from 'react';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Modal } from '@app/components/ui/Modal';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import styles from './ListForm.module.css';
import { ListFormOption, ListFormOptions, PrivateRow } from './Options';

/**
 * Passed on, so that dialogs can add rows of their own in the same look.
 */
export { ListFormOption, ListFormOptions, PrivateRow };

/**
 * Used both as the limit of the name field and as the second number of its counter, so the two
 * can't drift apart.
 */
export const LIST_NAME_MAX = 25;
const DESCRIPTION_MAX = 80;
/**
 * With a limit of 25 this is 23: the counter changes its look at 23, 24 and 25 characters.
 */
const ALMOST_FULL = LIST_NAME_MAX - 2;

/** The panel of a dialog about lists. */
export const listFormContainerStyle: CSSProperties = { inlineSize: 'min(90vw, 380px)' };

/** Leaves room for the dialog's close button. */
export const ListFormTitle = ({ title, id }: { title: string; id?: string }) => (
  <CustomText as="h2" numberOfLines={2} id={id} className={styles.title}>
    {title}
  </CustomText>
);

/**
 * The left-out props are settled here: the title names the dialog, and the width is the same for
 * all of them. Leaving them out of the type keeps a caller from passing a second name or another
 * style.
 */
interface ModalProps extends Omit<
  ComponentProps<typeof Modal>,
  'accessibilityLabel' | 'aria-labelledby' | 'style'
> {
  title: string;
  /** The class of the element that holds the title and the children. */
  contentClassName?: string;
}

/** A dialog as wide as all that are about lists, with its title above the content. */
export function ListFormModal({ title, contentClassName, children, ...modal }: ModalProps) {
  // Unique to each mounted dialog, so that two dialogs in the page at once don't point to the same
  // title.
  const titleId = useId();
  return (
    <Modal {...modal} aria-labelledby={titleId} style={listFormContainerStyle}>
      <div className={contentClassName}>
        <ListFormTitle title={title} id={titleId} />
        {children}
      </div>
    </Modal>
  );
}

interface FieldsProps {
  /** The dialog's own texts: "listAddModal" or "listEditModal". */
  ns: 'listAddModal' | 'listEditModal';
  name: string;
  /**
   * A code rather than a text, with the empty string for no error. A new code needs an entry in
   * the messages below as well.
   */
  nameError: '' | 'required' | 'unique';
  /**
   * Gets the whole new text, not trimmed or checked; the owner has to pass it back as the name for
   * it to show.
   */
  onChangeName: (name: string) => void;
  description: string;
  onChangeDescription: (description: string) => void;
  /** The description was entered: as good as Save. */
  onSubmit: () => void;
  /**
   * Null, undefined and an empty string all count as no image: the row then shows the camera and
   * the hint to add one.
   */
  imageUri?: string | null;
  onPickImage: () => void;
  isPrivate: boolean;
  /**
   * Takes no value, so the owner has to work out the new state from the present one.
   */
  onTogglePrivate: () => void;
}

/** The fields of a list: its name, image, description and options. The dialog keeps their values and decides what Save does. */
export function ListFormFields({
  ns,
  name,
  nameError,
  onChangeName,
  description,
  onChangeDescription,
  onSubmit,
  imageUri,
  onPickImage,
  isPrivate,
  onTogglePrivate,
}: FieldsProps) {
  const { t } = useTranslation();
  // The same key leads to different words in each dialog: "private" becomes
  // "components.listAddModal.private" or "components.listEditModal.private".
  const text = (key: string) => t(`components.${ns}.${key}`);
  // Lets Enter in the name field move on to the description, where Enter then submits.
  const descriptionField = useRef<HTMLInputElement>(null);
  // The keys are the error codes, so the lookup needs no condition. The text for a missing name is
  // shared, while the one for a taken name belongs to the dialog.
  const messages = {
    '': '',
    required: t('components.listModal.nameRequired'),
    unique: text('nameMustBeUnique'),
  };
  // The given text ends with a colon, which makes no sense on a button.
  const imageTitle = text('uploadIcon').replace(/\s*[:：]\s*$/, '');
  return (
    <div>
      <TextField
        label={text('nameLabel')}
        value={name}
        onChangeText={onChangeName}
        maxLength={LIST_NAME_MAX}
        error={messages[nameError]}
        note={
          <CustomText
            variant="caption"
            tabular
            aria-hidden
            className={name.length >= ALMOST_FULL ? styles.almostFull : styles.counter}
          >
            {`${name.length}/${LIST_NAME_MAX}`}
          </CustomText>
        }
        enterKeyHint="next"
        onSubmit={() => descriptionField.current?.focus()}
        className={styles.name}
      />
      <TextField
        ref={descriptionField}
        label={text('descriptionLabel')}
        value={description}
        onChangeText={onChangeDescription}
        maxLength={DESCRIPTION_MAX}
        enterKeyHint="done"
        onSubmit={onSubmit}
      />
      <ListFormOptions>
        <ListFormOption
          icon="image-outline"
          label={imageTitle}
          hint={imageUri ? null : text('tapToAdd')}
          end={
            imageUri ? (
              <span className={styles.preview}>
                <CachedImage uri={imageUri} fit="cover" />
                <span className={styles.edit}>
                  <MaterialDesignIcons name="pencil" size={10} />
                </span>
              </span>
            ) : (
              <span className={styles.noPreview}>
                <MaterialDesignIcons name="camera-plus-outline" size={18} />
              </span>
            )
          }
          onPress={onPickImage}
        />
        <PrivateRow
          title={text('private')}
          description={text('privateDescription')}
          isPrivate={isPrivate}
          onToggle={onTogglePrivate}
        />
      </ListFormOptions>
    </div>
  );
}

interface ActionsProps {
  onCancel: () => void;
  onSave: () => void;
  /**
   * Shows progress on Save only. Cancel stays usable, so an owner must expect the user to leave
   * while a save is still running.
   */
  saving?: boolean;
  saveDisabled?: boolean;
}

/**
 * Calls the owner and nothing else: neither button closes the dialog by itself.
 */
export function ListFormActions({ onCancel, onSave, saving, saveDisabled }: ActionsProps) {
  const { t } = useTranslation();
  return (
    <ActionRow className={styles.actions}>
      <Button compact onPress={onCancel} className={styles.cancel}>
        {t('buttons.cancel')}
      </Button>
      <Button compact mode="contained" onPress={onSave} loading={saving} disabled={saveDisabled}>
        {t('buttons.save')}
      </Button>
    </ActionRow>
  );
}
