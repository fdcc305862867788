/*
 * Draws a footer button that pins a widget for the card to the home screen and tells the user if
 * that cannot be done. An unsupported launcher is reported as information, a thrown error as a
 * failure that is also recorded.
 */
import { widgetHost } from '@platform/widgetHost';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { pinCardWidget } from '@app/lib/widgets/pin';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './Card.module.css';

/** Offers the card's price as a widget; nothing where the home screen has none. */
export function AddToHomeScreen({ item, setName }: { item: CatalogItem; setName: string | null }) {
  const { t, currentLanguage } = useTranslation();
  // Decided after the translation hook has run, so the hook order stays the same on each render.
  if (!widgetHost.isThere) return null;

  function add() {
    const { id: itemId, name, nameLocal, number } = item;
    const isChinese = currentLanguage === 'zh' || currentLanguage === 'zh-TW';
    // Chinese readers get the local name; if it is null or empty, or the language is another, the
    // main name is used.
    const shownName = (isChinese && nameLocal) || name;
    try {
      const result = pinCardWidget({
        itemId,
        name: shownName,
        setName: setName ?? '',
        number: number ?? '',
      });
      // Other results pass without a notice from here.
      if (result === 'unsupported')
        notify({ messageKey: 'components.widgets.pinUnsupported' }, 'info', { long: true });
    } catch (error) {
      recordErrorOnce(error);
      notify({ messageKey: 'components.widgets.pinFailed' }, 'error');
    }
  }

  return (
    <Pressable className={styles.footerAction} onPress={add}>
      <MaterialDesignIcons name="widgets-outline" size={18} />
      <CustomText>{t('components.widgets.addToHomeScreen')}</CustomText>
    </Pressable>
  );
}
