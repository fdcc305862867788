import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';

interface Props {
  /** The currency of the amount that the edited entry has. */
  stored: string | null | undefined;
  value: string;
  onChange: (code: string) => void;
  /** The key of the text that tells screen readers of a currency here. */
  a11yKey: string;
}

/** The few currencies that somebody is likely to enter an amount in; nothing where that is one. */
export function CurrencyToggle({ stored, value, onChange, a11yKey }: Props) {
  const { t } = useTranslation();
  const display = useAppState(({ loginReducer }) => loginReducer.currency.code);
  const codes = [...new Set([...(stored ? [stored] : []), display, 'USD'])];
  if (codes.length < 2) return null;
  return (
    <ToggleButtonGroup
      accessibilityLabel={t('screens:settings.currency')}
      small
      options={codes.map((code) => ({
        value: code,
        label: code,
        accessibilityLabel: t(a11yKey, { code }),
      }))}
      value={value}
      onChange={(code) => code && onChange(code)}
    />
  );
}
