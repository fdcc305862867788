/*
 * Fills a screen that has nothing to show with a header and, beneath it, the given text and a
 * button that leads back. The header has a back action of its own, so there are two ways out.
 * Without a title it holds that action alone.
 */
import { useNavigation } from '@react-navigation/core';
import { Button } from '@app/components/ui/Button';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './collection.module.css';

/** In place of a list or watchlist that has gone, or that never was. */
export function Unavailable({ text, title }: { text: string; title?: string }) {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  return (
    <>
      <AppbarHeader start={<BackAction />}>{title && <HeaderTitleBlock title={title} />}</AppbarHeader>
      <div className={styles.unavailable}>
        <CustomText as="p" variant="bodyLarge" role="status">
          {text}
        </CustomText>
        <Button mode="outlined" onPress={goBack}>
          {t('screens:collectionList.goBack')}
        </Button>
      </div>
    </>
  );
}
