import { useId } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { Divider } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { moveFocus } from '@app/components/ui/roving';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { classNames } from '@app/utils/classNames';
import styles from './SortDialog.module.css';

export interface SortField<Order extends string> {
  /** Left out for the one choice that has no direction. */
  label?: string;
  choices: readonly (readonly [text: string, order: Order])[];
}

export interface SortChoices<Order extends string> {
  /** The fields to sort by. Their names are keys of texts under `texts`. */
  fields: readonly SortField<Order>[];
  texts: string;
  value: Order;
  /** Called with the chosen order, even if it was in effect already. */
  onChoose: (order: Order) => void;
}

interface Props<Order extends string> extends SortChoices<Order> {
  visible: boolean;
  onDismiss: () => void;
  title: string;
}

/** Long words and large letters may leave a name no room beside its choices: all of them stand above theirs then. */
function stackWhenTight(fields: HTMLElement): () => void {
  const fit = () => {
    fields.removeAttribute('data-stacked');
    const names = [...fields.querySelectorAll(`.${styles.label}`)];
    fields.toggleAttribute(
      'data-stacked',
      names.some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth),
    );
  };
  const observer = new ResizeObserver(fit);
  observer.observe(fields);
  fit();
  return () => observer.disconnect();
}

/** The dialog for a list's order, with a row for each field and its two directions. */
export function SortDialog<Order extends string>({
  visible,
  onDismiss,
  title,
  fields,
  texts,
  value,
  onChoose,
}: Props<Order>) {
  const { t } = useTranslation();
  const titleId = useId();
  const text = (key: string) => t(`${texts}.${key}`);
  return (
    <Modal visible={visible} onDismiss={onDismiss} aria-labelledby={titleId} showCloseButton scrollable>
      <CustomText as="h2" id={titleId} className={classNames(dialogStyles.title, styles.title)}>
        {title}
      </CustomText>
      <div
        ref={(fields) => stackWhenTight(fields!)}
        role="radiogroup"
        aria-labelledby={titleId}
        className={styles.fields}
        onKeyDown={(event) => moveFocus(event, '[role=radio]')}
      >
        {fields.map(({ label, choices }, place) => (
          <div key={choices[0]![1]} role="presentation" className={styles.field}>
            {place > 0 && <Divider className={styles.line} />}
            <CustomText className={styles.label} aria-hidden>
              {label && text(label)}
            </CustomText>
            {choices.map(([name, order]) => (
              <Pressable
                key={order}
                role="radio"
                aria-checked={order === value}
                accessibilityLabel={label && t('a11y.sortOption', { field: text(label), order: text(name) })}
                data-whole-row={label ? undefined : ''}
                className={styles.choice}
                onPress={() => onChoose(order)}
              >
                {label && <MaterialDesignIcons name="arrow-down" size={16} />}
                {text(name)}
              </Pressable>
            ))}
          </div>
        ))}
      </div>
    </Modal>
  );
}
