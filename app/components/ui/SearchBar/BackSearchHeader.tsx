import type { ReactNode } from 'react';
import { useTranslation } from '@app/lib/i18n';
import { IconButton } from '@app/components/ui/IconButton';
import { SearchBar, type SearchBarProps } from './SearchBar';
import styles from './SearchBar.module.css';

interface Props extends Pick<
  SearchBarProps,
  'ref' | 'value' | 'onChangeText' | 'placeholder' | 'autoFocus' | 'testID'
> {
  onBack: () => void;
  /** Controls after the search field. */
  end?: ReactNode;
}

/** A header that is a search, with the way back before it. */
export function BackSearchHeader({ onBack, end, ...search }: Props) {
  const { t } = useTranslation();
  return (
    <header className={styles.header}>
      <IconButton icon="arrow-left" accessibilityLabel={t('buttons.back')} onPress={onBack} />
      <SearchBar {...search} className={styles.inHeader} />
      {end}
    </header>
  );
}
