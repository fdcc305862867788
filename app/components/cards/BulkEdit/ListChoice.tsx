/*
 * Draws a labelled menu of lists and reports the id that is picked. It keeps no choice of its own:
 * the parent passes the value in and has to change it in onSelect.
 */
import { SelectAnchor, SelectMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './BulkEdit.module.css';

interface Props {
  /** The key of the text that tells what the list is chosen for. */
  label: string;
  lists: readonly { id: string; name: string }[];
  value: string | undefined;
  onSelect: (listId: string) => void;
}

/** A menu of the user's lists. */
export function ListChoice({ label, lists, value, onSelect }: Props) {
  const { t } = useTranslation();
  // Takes the short key only, so a label of "movingTo" is looked up as
  // "components.bulkEditModal.movingTo".
  const text = (key: string) => t(`components.bulkEditModal.${key}`);
  // Without a value, or with an id that isn't among the lists, the placeholder stands in for the
  // name, on the anchor and in its spoken label alike.
  const chosen = lists.find(({ id }) => id === value)?.name ?? text('chooseListPlaceholder');
  return (
    <div className={styles.section}>
      <CustomText variant="label" aria-hidden className={styles.label}>
        {text(label)}
      </CustomText>
      <SelectMenu
        options={lists.map(({ id, name }) => ({ value: id, label: name }))}
        value={value}
        onSelect={onSelect}
        openAtSelected
        anchor={(menu) => (
          <SelectAnchor {...menu} wide label={chosen} accessibilityLabel={`${text(label)}: ${chosen}`} />
        )}
      />
    </div>
  );
}
