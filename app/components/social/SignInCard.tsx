/*
 * Places a button that leads to the sign-in screens inside an empty state.
 */
import { useNavigation } from '@react-navigation/core';
import { Button } from '@app/components/ui/Button';
import type { GlyphName } from '@app/components/ui/Icon';
import { useTranslation } from '@app/lib/i18n';
import { EmptyState } from './EmptyState';
import styles from './social.module.css';

/**
 * Everything but testID is spread onto the empty state, so a prop added here ends up there as
 * well. The test ID goes to the button.
 */
interface Props {
  icon: GlyphName;
  title: string;
  body: string;
  testID: string;
}

/** Tells what signing in is good for, with a button that opens the sign-in screens. */
export function SignInCard({ testID, ...texts }: Props) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  return (
    <div className={styles.signIn}>
      <EmptyState {...texts}>
        <Button mode="contained" testID={testID} onPress={() => navigate('AuthStack')}>
          {t('screens:social.signIn')}
        </Button>
      </EmptyState>
    </div>
  );
}
