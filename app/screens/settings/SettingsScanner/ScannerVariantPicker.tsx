/*
 * Lets the user choose the default printing for the scanner from a menu. The stored setting is
 * first mapped to a current code, which then marks the selection; a different choice is dispatched
 * back as the setting.
 */
import { updateSetting } from '@app/actions/scannerActions';
import { SelectAnchor, SelectMenu } from '@app/components/ui/SelectMenu';
import { useVariantTypesVersion } from '@app/lib/catalog/hooks';
import {
  DEFAULT_VARIANT_PREF,
  getVariantLabel,
  mapV3VariantSetting,
  pickerVariantCodes,
} from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch } from '@app/store/useAppState';

/** The printing that scanned cards are taken for, where a card has it. */
export function ScannerVariantPicker() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // Renders again when the catalogue brings other names of printings.
  useVariantTypesVersion();
  const value = mapV3VariantSetting(useScannerSettings().defaultVariant);
  const codes = pickerVariantCodes();
  // A stored code that the picker doesn't offer is added at the end, so that the selection has an
  // entry: with codes A and B and the value C, the menu lists A, B, C. The spread makes a new
  // array and leaves the catalogue's list as it was.
  const options = (codes.includes(value) ? codes : [...codes, value]).map((code) => ({
    value: code,
    label:
      code === DEFAULT_VARIANT_PREF ? t('components.scannerVariantPicker.primary') : getVariantLabel(code),
  }));
  const label = options.find((option) => option.value === value)?.label ?? value;
  return (
    <SelectMenu
      options={options}
      value={value}
      onSelect={(chosen) => chosen !== value && dispatch(updateSetting('defaultVariant', chosen))}
      maxRows={7.5}
      openAtSelected
      testID="default-variant"
      anchor={(menu) => (
        <SelectAnchor
          {...menu}
          label={label}
          accessibilityLabel={`${t('components.settingsScannerMenu.defaultVariant')}: ${label}`}
        />
      )}
    />
  );
}
