/*
 * An icon button that opens the Pokedex screen through `NavigationService`, so it needs no
 * navigation hook of its own.
 */
import { IconButton } from '@app/components/ui/IconButton';
import { useTranslation } from '@app/lib/i18n';
import NavigationService from '@app/navigation/NavigationService';

export function PokedexButton() {
  const { t } = useTranslation();
  return (
    <IconButton
      icon="pokeball"
      accessibilityLabel={t('navigation.headers.pokedex')}
      onPress={() => NavigationService.navigate('Pokedex')}
    />
  );
}
