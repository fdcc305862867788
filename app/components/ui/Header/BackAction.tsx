import { useNavigation } from '@react-navigation/core';
import { IconButton } from '@app/components/ui/IconButton';
import { useTranslation } from '@app/lib/i18n';

/** The back button. A screen that has something to do before it closes gives an `onPress` of its own. */
export function BackAction({ onPress }: { onPress?: () => void }) {
  const navigation = useNavigation();
  const { t } = useTranslation();
  return (
    <IconButton
      icon="arrow-left"
      accessibilityLabel={t('buttons.back')}
      onPress={onPress ?? navigation.goBack}
      data-double-tap="back"
    />
  );
}
