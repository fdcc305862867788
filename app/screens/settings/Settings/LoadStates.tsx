/*
 * Provides what the settings show in place of the user's own social data while it is loading or
 * after loading has failed. The failure notice can start the load again, and the skeleton draws a
 * given number of grey rows with dividers between them.
 */
import { Fragment } from 'react';
import { RowDivider } from '@app/components/settings';
import { Button } from '@app/components/ui/Button';
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { loadOwnSocial, ownSocialUid } from '@app/lib/social/ownSocial';
import styles from './Settings.module.css';

/**
 * Announced by screen readers when it appears, because of its alert role. The caller supplies only
 * the text.
 */
export function LoadFailed({ text, testID }: { text: string; testID: string }) {
  const { t } = useTranslation();
  const retry = () => {
    // Read when the button is pressed, not when the notice is rendered, so the retry loads for the
    // user current at that moment. Without one it does nothing.
    const userId = ownSocialUid();
    if (userId) void loadOwnSocial(userId);
  };
  return (
    <div role="alert" className={styles.failed} data-testid={testID}>
      <CustomText className={styles.heading}>{text}</CustomText>
      <Button onPress={retry}>{t('screens:settings.privacy.retry')}</Button>
    </div>
  );
}

/** A placeholder as high as the rows that are being loaded. */
export const RowsSkeleton = ({ rows, testID }: { rows: number; testID: string }) => (
  <div data-testid={testID}>
    <SkeletonGroup>
      {Array.from({ length: rows }, (_, row) => (
        <Fragment key={row}>
          {row > 0 && <RowDivider />}
          <div className={styles.loading}>
            <SkeletonLine variant="bodyLarge" width="45%" />
            <SkeletonLine variant="bodySmall" width="85%" />
          </div>
        </Fragment>
      ))}
    </SkeletonGroup>
  </div>
);
