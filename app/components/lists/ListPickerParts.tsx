/*
 * Draws the pieces that the list picker is put together from: a caption, a card, dividers, the
 * rows of the lists and the row that makes a new one. Nothing here keeps state of its own: names,
 * marks and the switch between button and text field come in as props, and taps and typing go back
 * through callbacks. Whether a name is missing or taken is decided by the caller; this code only
 * picks the text for it.
 */
import type { ReactNode } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { ListImage } from './ListImage';
import styles from './ListPicker.module.css';

/**
 * `ListImage` derives the height from this width, so a cover is 42 wide and 28 high.
 */
const COVER = 42;
/** The backend refuses longer ones. */
const LONGEST_NAME = 100;

interface CaptionProps {
  label: string;
  sortControl?: ReactNode;
}

/**
 * `sortControl` may also be `false`, which renders nothing and leaves the label alone in the
 * caption.
 */
export const ListPickerCaption = ({ label, sortControl }: CaptionProps) => (
  <div className={styles.caption}>
    <CustomText variant="label" numberOfLines={1}>
      {label}
    </CustomText>
    {sortControl}
  </div>
);

export const ListPickerCard = ({ children }: { children: ReactNode }) => (
  <div className={styles.card}>{children}</div>
);

export const ListRowDivider = () => <hr className={styles.divider} />;

interface RowProps {
  testID: string;
  name: string;
  image?: string | null;
  /** The number of all copies in the list. */
  count: number;
  /** The number of copies of the card that is to be added. */
  holding?: number;
  selected?: boolean;
  onPress: () => void;
}

export function ListPickerRow({
  testID,
  name,
  image,
  count,
  holding = 0,
  selected = false,
  onPress,
}: RowProps) {
  const { t } = useTranslation();
  const items = t('components.listPickerModal.itemCount', { count });
  // False for a list without copies of the card, which drops both the spoken part and the badge.
  // With 2 copies the label joins three parts: the name, the item count and this text.
  const holds = holding > 0 && t('components.listPickerModal.holdsItem', { count: holding });
  // The cover is keyed by its image, so another image mounts a new `ListImage` rather than reusing
  // the old one. The badge takes its test id from the row's: `list-picker-row-7` gives
  // `list-picker-holds-7`.
  return (
    <Pressable
      testID={testID}
      aria-pressed={selected}
      accessibilityLabel={[name, items, holds].filter(Boolean).join(', ')}
      className={styles.row}
      onPress={onPress}
    >
      <ListImage key={image} imageUrl={image} size={COVER} />
      <span className={styles.rowText}>
        <CustomText numberOfLines={1} className={styles.name}>
          {name}
        </CustomText>
        <CustomText variant="caption" className={styles.subtle}>
          {items}
        </CustomText>
      </span>
      {holds && (
        <span
          className={styles.holding}
          data-testid={testID.replace('list-picker-row-', 'list-picker-holds-')}
        >
          <MaterialDesignIcons name="cards-outline" size={16} />
          <CustomText variant="caption" tabular>
            {holding}
          </CustomText>
        </span>
      )}
      {selected && <MaterialDesignIcons name="check-circle" size={22} color="var(--primary-text)" />}
    </Pressable>
  );
}

interface CreateProps {
  /** The name is being typed. */
  creating: boolean;
  onStart: () => void;
  name: string;
  onChangeName: (name: string) => void;
  error: '' | 'required' | 'unique';
  onSubmit: () => void;
  onCancel: () => void;
}

export function ListCreateRow({
  creating,
  onStart,
  name,
  onChangeName,
  error,
  onSubmit,
  onCancel,
}: CreateProps) {
  const { t } = useTranslation();
  // Returns only after `useTranslation`, because hooks have to run in every render, whichever of
  // the two looks is drawn.
  if (!creating)
    return (
      <Pressable testID="list-picker-create" className={styles.row} onPress={onStart}>
        <span className={styles.plus}>
          <MaterialDesignIcons name="plus" size={20} />
        </span>
        <CustomText className={styles.create}>{t('components.listAddModal.title')}</CustomText>
      </Pressable>
    );

  const messages = {
    '': '',
    required: t('components.listModal.nameRequired'),
    unique: t('components.listAddModal.nameMustBeUnique'),
  };
  // The Enter key and the check button both lead to `onSubmit`. The field is mounted anew each
  // time `creating` turns true, so `autoFocus` applies to every opening.
  return (
    <div className={styles.creating}>
      <TextField
        label={t('components.listAddModal.nameLabel')}
        value={name}
        onChangeText={onChangeName}
        error={messages[error]}
        maxLength={LONGEST_NAME}
        autoFocus
        enterKeyHint="done"
        onSubmit={onSubmit}
        className={styles.field}
      />
      <IconButton
        icon="check"
        color="var(--primary-text)"
        accessibilityLabel={t('buttons.confirm')}
        onPress={onSubmit}
      />
      <IconButton
        icon="close"
        color="var(--subtle-text)"
        accessibilityLabel={t('buttons.cancel')}
        onPress={onCancel}
      />
    </div>
  );
}
