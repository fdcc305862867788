import { ToolIntro } from '@app/components/camera/ToolIntro';
import { BINDER_DETECTED_COLOR, BINDER_MATCHED_COLOR } from '@app/config/scannerSettings';
import { useTranslation } from '@app/lib/i18n';

export function BinderOnboarding({ onDismiss }: { onDismiss: () => void }) {
  const { t } = useTranslation();
  const text = (key: string) => t(`components.binderOnboarding.${key}`);
  return (
    <ToolIntro
      icon="book-open-variant-outline"
      title={text('title')}
      pitch={text('pitch')}
      tips={[
        { icon: 'flare', text: text('glare') },
        { icon: 'arrow-all', text: text('amberBoxes'), color: BINDER_DETECTED_COLOR },
        {
          icon: 'checkbox-multiple-marked-outline',
          text: text('greenBoxes'),
          color: BINDER_MATCHED_COLOR,
        },
      ]}
      note={text('note')}
      action={{ icon: 'check', label: text('gotIt'), onPress: onDismiss }}
      onBack={onDismiss}
    />
  );
}
