/*
 * Explains the widgets and lets a signed-in user rotate the widget token. The button leads through
 * ask to a confirmation, and only its confirm handler calls rotate, which reports the outcome in a
 * notice. Both functions look at the same ref, so no second rotation starts while one is running.
 */
import { useRef } from 'react';
import { Button } from '@app/components/ui/Button';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { rotateWidgetToken } from '@app/lib/widgets/token';
import { useAppState } from '@app/store/useAppState';
import { Page } from './Page';
import styles from './Help.module.css';

/** The names under which the phone lists the widgets, in every language. */
const WIDGET_DISPLAY_NAMES = {
  portfolio: 'Portfolio Value',
  movers: 'Top Movers',
  card: 'Card Price',
  watchlist: 'Watchlist',
};

export default function Widgets() {
  const { t } = useTranslation();
  // The instructions are for everyone. Access is mounted only while the user is logged in, so its
  // dialog disappears with the login.
  const isLoggedIn = useAppState(({ loginReducer }) => loginReducer.isLoggedIn);
  return (
    <Page>
      <CustomText as="p">{t('screens:widgets.intro')}</CustomText>
      <CustomText as="p">{t('screens:widgets.howToAndroid', WIDGET_DISPLAY_NAMES)}</CustomText>
      <CustomText as="p" className={styles.note}>
        {t('screens:widgets.estimateNote')}
      </CustomText>
      {isLoggedIn && <Access />}
    </Page>
  );
}

function Access() {
  const { t } = useTranslation();
  const { confirm, dialog } = useConfirmDialog();
  // A ref, so that a call sees the change at once instead of after the next render.
  const isRunning = useRef(false);

  async function rotate() {
    // Checked here as well as in ask, since a dialog that is already open could confirm twice.
    if (isRunning.current) return;
    isRunning.current = true;
    // The result is a success flag and picks the notice.
    const isDone = await rotateWidgetToken();
    isRunning.current = false;
    if (isDone) notify({ messageKey: 'screens:widgets.rotateDone' }, 'success');
    else notify({ messageKey: 'screens:widgets.rotateFailed' }, 'error');
  }

  function ask() {
    // While a rotation runs, the button does nothing and doesn't open the dialog.
    if (isRunning.current) return;
    confirm({
      title: t('screens:widgets.rotate'),
      body: t('screens:widgets.rotateBody'),
      cancelText: t('screens:widgets.rotateCancel'),
      confirmText: t('screens:widgets.rotateConfirm'),
      destructive: true,
      onConfirm: () => void rotate(),
    });
  }

  // The dialog element of useConfirmDialog has to be rendered here, or a call of confirm would
  // have no place to appear. Its body is the same text as the note above the button.
  return (
    <div className={styles.access}>
      <CustomText as="p" className={styles.note}>
        {t('screens:widgets.rotateBody')}
      </CustomText>
      <Button mode="outlined" onPress={ask}>
        {t('screens:widgets.rotate')}
      </Button>
      {dialog}
    </div>
  );
}
