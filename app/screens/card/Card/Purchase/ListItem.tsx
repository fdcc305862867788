/*
 * Draws one marketplace row and handles opening and copying its address. The link is an empty
 * pressable whose label speaks for the row, so the shop's name and the plain text are hidden from
 * screen readers. Controls passed as children are rendered beside the link, not inside it, and
 * replace the text.
 */
import type { ReactNode } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { recordErrorOnce } from '@app/utils/logs';
import { writeToClipboard } from '@platform/clipboard';
import { openAddress } from '@platform/openAddress';
import styles from './Purchase.module.css';

interface Props {
  shop: string;
  url: string;
  /** The label for screen readers, which is also the text of a row without children. */
  label: string;
  /** Called before the link is opened. */
  onOpen: () => void;
  testID?: string;
  /** Controls of the row. */
  children?: ReactNode;
}

/** A marketplace. A tap opens it, a long press copies its address. */
export function ListItem({ shop, url, label, onOpen, testID, children }: Props) {
  const { t } = useTranslation();
  const open = () => {
    // Comes first and outside the `try`, so a caller's click log is written even if the address
    // then can't be opened.
    onOpen();
    try {
      openAddress(url);
    } catch {
      notify({ messageKey: 'components.purchaseContainer.unableToOpenLink' }, 'error');
    }
  };
  // Either outcome ends in a notice, since a copy leaves no other trace on the screen.
  const copy = () =>
    writeToClipboard(url).then(
      () => notify({ messageKey: 'components.purchaseContainer.copiedLink' }, 'success'),
      (error) => {
        recordErrorOnce(error);
        notify({ messageKey: 'toasts:social.copyLinkFailed' }, 'error');
      },
    );
  // `onPress` follows the spread, so it wins over a handler of that name from `useLongPress`.
  return (
    <div className={styles.row}>
      <Pressable
        {...useLongPress(copy)}
        role="link"
        accessibilityLabel={label}
        aria-description={t('a11y.opensInBrowser')}
        onPress={open}
        testID={testID}
        className={styles.press}
      />
      <span aria-hidden className={styles.shop}>
        {shop}
      </span>
      {children ?? (
        <CustomText aria-hidden className={styles.text}>
          {label}
        </CustomText>
      )}
      <MaterialDesignIcons name="chevron-right" color="var(--primary)" />
    </div>
  );
}
