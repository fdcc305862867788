import { SelectAnchor, SelectMenu } from '@app/components/ui/SelectMenu';
import { Tag } from '@app/components/ui/Tag';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation, type Translate } from '@app/lib/i18n';
import {
  isKnownLanguage,
  languageShort,
  shownLanguage,
  storedLanguage,
  type CardLanguage,
  type LanguageList,
} from '@app/lib/catalog/languages';
import styles from './CardLanguage.module.css';

export { languageApplies, languageShort, shownLanguage, storedLanguage } from '@app/lib/catalog/languages';

export const languageName = (t: Translate, code: CardLanguage): string =>
  isKnownLanguage(code) ? t(`components.cardLanguage.names.${code}`) : languageShort(code);

interface SelectProps {
  /** In the order in which they are shown. */
  options: LanguageList;
  /** The languages of the card's category. The first of them is stored as null. */
  categoryLanguages: LanguageList | null | undefined;
  value: CardLanguage | null;
  onChange: (stored: CardLanguage | null) => void;
  testID?: string;
}

/** The language a copy is printed in: a choice, or a fact where the card comes in one language only. */
export function LanguageSelect({ options, categoryLanguages, value, onChange, testID }: SelectProps) {
  const { t } = useTranslation();
  const shown = shownLanguage(categoryLanguages, value);
  if (options.length === 0 || shown === null) return null;

  const name = languageName(t, shown);
  const label = t('components.cardLanguage.a11y', { language: name });
  const caption = (
    <CustomText variant="label" className={styles.caption} aria-hidden>
      {t('components.cardLanguage.label')}
    </CustomText>
  );
  if (options.length === 1)
    return (
      <div className={styles.row} role="img" aria-label={label}>
        {caption}
        <LanguageBadge code={shown} testID={testID && `${testID}-badge`} />
      </div>
    );
  return (
    <div className={styles.row}>
      {caption}
      <SelectMenu
        options={options.map((code) => ({ value: code, label: languageName(t, code) }))}
        value={shown}
        onSelect={(code) => onChange(storedLanguage(categoryLanguages, code))}
        optionMinWidth={180}
        anchor={(menu) => <SelectAnchor {...menu} label={name} accessibilityLabel={label} testID={testID} />}
      />
    </div>
  );
}

/** A short tag beside a copy. */
export function LanguageBadge({ code, testID }: { code: CardLanguage; testID?: string }) {
  const { t } = useTranslation();
  return (
    <Tag accessibilityLabel={languageName(t, code)} testID={testID}>
      {languageShort(code)}
    </Tag>
  );
}
