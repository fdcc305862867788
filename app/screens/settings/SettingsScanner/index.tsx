/*
 * Lays out the scanner's settings as a column of sections, with a reset button at the end. Nothing
 * is passed between the sections: each reads what it needs from the store and dispatches its own
 * changes, so a change made in one reaches the others through the store. Rows with a `settingName`
 * get neither value nor handler here, while the remaining controls dispatch for themselves. The
 * start screen is kept in the login state, apart from the scanner settings, which is why the
 * camera section and the reset both treat it separately.
 */
import { useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { initialRouteName } from '@app/actions/loginActions';
import { resetDefaultSettings, updateSetting } from '@app/actions/scannerActions';
import { ScannerSetPicker } from '@app/components/camera/ScannerSetPicker';
import {
  DEPENDENT_ROW_INDENT,
  LinkRow,
  NavDivider,
  RowDivider,
  SectionCard,
  SectionHeader,
  SwitchRow,
} from '@app/components/settings';
import { Button } from '@app/components/ui/Button';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import {
  defaultSettings,
  matchConfidenceOptions,
  modeOptions,
  SETTING_KEYS,
} from '@app/config/scannerSettings';
import { useTranslation } from '@app/lib/i18n';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { ControlRow } from './ControlRow';
import { ScannerVariantPicker } from './ScannerVariantPicker';
import { ThresholdRow } from './ThresholdRow';
import styles from './SettingsScanner.module.css';

/**
 * The prefix of this page's own texts. The labels of the mode and confidence buttons come from
 * `components.scannerSettings` instead.
 */
const MENU = 'components.settingsScannerMenu';

/** Every change is stored at once, so there is nothing to save on the way out. */
export default function SettingsScanner() {
  const { t } = useTranslation();
  return (
    <HeaderShadowScrollView contentClassName={styles.page}>
      <CustomText className={styles.introduction}>{t(`${MENU}.appliesToBoth`)}</CustomText>
      <CameraSection />
      <MatchingSection />
      <FeedbackSection />
      <AdvancedSection />
      <HelpSection />
      <Reset />
    </HeaderShadowScrollView>
  );
}

/**
 * Pairs the key of a mode's name with the key of its description, in the order shown. The second
 * key can't be derived from the first, as the last pair shows: 'photoMode' goes with
 * 'modeDescription'. All four are listed under the buttons whichever mode is chosen.
 */
const EXPLANATIONS = [
  ['smartMode', 'smartModeDesc'],
  ['snapshotMode', 'snapshotModeDesc'],
  ['binderMode', 'binderModeDesc'],
  ['photoMode', 'modeDescription'],
] as const;

function CameraSection() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // The button group can report null instead of a mode. The handler ignores that, so the stored
  // mode is replaced but never cleared from here.
  const { mode } = useScannerSettings();
  // This isn't one of the scanner settings, so the switch below has a value and handler of its own
  // in place of a `settingName`. Any start route other than 'ScanTab' shows as off, and switching
  // off writes 'SetsTab', whatever the route was before the switch was turned on.
  const startsHere = useAppState(({ loginReducer }) => loginReducer.initialRouteName === 'ScanTab');
  return (
    <section>
      <SectionHeader label={t(`${MENU}.sectionCamera`)} />
      <SectionCard>
        <ControlRow
          heading={t(`${MENU}.mode`)}
          control={
            <ToggleButtonGroup
              accessibilityLabel={t(`${MENU}.mode`)}
              equalWidth
              options={modeOptions.map(({ value, label }) => ({
                value,
                label: t(`components.scannerSettings.${label}`),
              }))}
              value={mode}
              onChange={(chosen) => chosen !== null && dispatch(updateSetting('mode', chosen))}
            />
          }
        >
          {EXPLANATIONS.map(([name, text]) => (
            <CustomText key={name} className={styles.explanation}>
              <b>{t(`${MENU}.${name}`)}</b>
              {t(`${MENU}.${text}`)}
            </CustomText>
          ))}
        </ControlRow>
        <RowDivider />
        <SwitchRow
          heading={t(`${MENU}.startOnScanner`)}
          value={startsHere}
          onValueChange={(wanted) =>
            dispatch(initialRouteName({ initialRouteName: wanted ? 'ScanTab' : 'SetsTab' }))
          }
        />
      </SectionCard>
    </section>
  );
}

function MatchingSection() {
  const { t } = useTranslation();
  // Read only to decide whether the promo switch can be used. Disabling the switch doesn't change
  // the stored `includePromos`.
  const { filterSet } = useScannerSettings();
  return (
    <section>
      <SectionHeader label={t(`${MENU}.sectionMatching`)} />
      <SectionCard>
        <ControlRow
          heading={t(`${MENU}.defaultVariant`)}
          description={t(`${MENU}.defaultVariantDescription`)}
          control={<ScannerVariantPicker />}
        />
        <RowDivider />
        <ControlRow
          heading={t(`${MENU}.setSeriesFilter`)}
          description={t(`${MENU}.setSeriesFilterDescription`)}
          control={<ScannerSetPicker />}
        />
        <RowDivider />
        <SwitchRow
          settingName="includePromos"
          heading={t(`${MENU}.includePromos`)}
          description={t(`${MENU}.includePromosDescription`)}
          disabled={filterSet !== ''}
        />
        <RowDivider />
        <SwitchRow
          settingName="centeringMatchScans"
          heading={t(`${MENU}.centeringMatchScans`)}
          description={t(`${MENU}.centeringMatchScansDescription`)}
        />
      </SectionCard>
    </section>
  );
}

function FeedbackSection() {
  const { t } = useTranslation();
  // The rows depend on each other in two steps: the chime switch needs the sound, and the
  // threshold needs both. Hiding a row doesn't change its setting here, so with the chime on,
  // switching the sound off and on again brings back both rows. Each dependent row sits in one
  // condition with the divider above it, so that no divider is left behind when the row goes.
  const { soundOnScan, highValueChimeEnabled } = useScannerSettings();
  return (
    <section>
      <SectionHeader label={t(`${MENU}.sectionFeedback`)} />
      <SectionCard>
        <SwitchRow
          settingName="vibrateOnScan"
          heading={t(`${MENU}.vibrateOnScan`)}
          description={t(`${MENU}.vibrateDescription`)}
        />
        <RowDivider />
        <SwitchRow
          settingName="soundOnScan"
          heading={t(`${MENU}.soundOnScan`)}
          description={t(`${MENU}.soundDescription`)}
        />
        {soundOnScan && (
          <>
            <RowDivider indent={DEPENDENT_ROW_INDENT} />
            <SwitchRow
              settingName="highValueChimeEnabled"
              heading={t(`${MENU}.highValueChime`)}
              description={t(`${MENU}.highValueChimeDescription`)}
              indent={DEPENDENT_ROW_INDENT}
            />
          </>
        )}
        {soundOnScan && highValueChimeEnabled && (
          <>
            <RowDivider indent={DEPENDENT_ROW_INDENT} />
            <ThresholdRow />
          </>
        )}
      </SectionCard>
    </section>
  );
}

function AdvancedSection() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { matchConfidence } = useScannerSettings();
  // Opens one way only: no control here sets it back to false. As it is local state, the section
  // is closed again the next time the page is mounted.
  const [isOpen, setOpen] = useState(false);
  // Looked up by the `value` of each entry in `matchConfidenceOptions`, so a new option needs a
  // label here too. The options are spread first and `label` comes after, so the translated label
  // wins over one that an option may already carry.
  const labels = {
    less: t('components.scannerSettings.confidenceLess'),
    default: t('components.scannerSettings.confidenceDefault'),
    more: t('components.scannerSettings.confidenceMore'),
  };
  return (
    <section>
      <SectionHeader label={t(`${MENU}.sectionAdvanced`)} />
      {isOpen ? (
        <SectionCard>
          <SwitchRow
            settingName="highFps"
            heading={t(`${MENU}.highFPSCamera`)}
            description={t(`${MENU}.highFpsDescription`)}
          />
          <RowDivider />
          <SwitchRow
            settingName="animatePolygon"
            heading={t(`${MENU}.animatePolygon`)}
            description={t(`${MENU}.animatePolygonDescription`)}
          />
          <RowDivider />
          <ControlRow
            heading={t(`${MENU}.matchConfidence`)}
            description={t(`${MENU}.matchConfidenceDescription`)}
            control={
              <ToggleButtonGroup
                accessibilityLabel={t(`${MENU}.matchConfidence`)}
                equalWidth
                options={matchConfidenceOptions.map((option) => ({ ...option, label: labels[option.value] }))}
                value={matchConfidence}
                onChange={(chosen) => chosen && dispatch(updateSetting('matchConfidence', chosen))}
              />
            }
          />
        </SectionCard>
      ) : (
        <SectionCard flush>
          <Pressable aria-expanded={false} className={styles.more} onPress={() => setOpen(true)}>
            <CustomText>{t(`${MENU}.showAdvancedSettings`)}</CustomText>
            <MaterialDesignIcons name="chevron-down" />
          </Pressable>
        </SectionCard>
      )}
    </section>
  );
}

function HelpSection() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <section>
      <SectionHeader label={t(`${MENU}.sectionHelp`)} />
      <SectionCard flush>
        <LinkRow
          icon="help-circle-outline"
          label={t(`${MENU}.scannerFAQ`)}
          onPress={() => navigation.navigate('ScannerFAQ')}
        />
        <NavDivider />
        <LinkRow
          icon="crop-free"
          label={t(`${MENU}.centeringFAQ`)}
          onPress={() => navigation.navigate('CenteringFAQ')}
        />
        <NavDivider />
        <LinkRow
          icon="email-outline"
          label={t(`${MENU}.contactUs`)}
          onPress={() => navigation.navigate('Contact')}
        />
      </SectionCard>
    </section>
  );
}

/**
 * Offers the reset only while something differs from the defaults, and asks before doing it.
 * Pressing the button just opens the question; `reset` runs from its `onConfirm`. The `dialog`
 * element has to stay in the output, as that is where the question is rendered.
 */
function Reset() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const settings = useScannerSettings();
  const startsHere = useAppState(({ loginReducer }) => loginReducer.initialRouteName === 'ScanTab');
  const { confirm, dialog } = useConfirmDialog();
  // Goes through the same keys that `reset` hands over, so the button is enabled exactly when one
  // of them, or the start screen, has something to reset. The comparison is by `===`: a setting
  // that held an object or array would count as changed unless it were the very same reference as
  // the default. With all settings at their defaults but the app starting on the scanner, the
  // button is still enabled.
  const isUntouched = !startsHere && SETTING_KEYS.every((key) => settings[key] === defaultSettings[key]);
  const reset = () => {
    dispatch(resetDefaultSettings(SETTING_KEYS));
    // The start route isn't covered by SETTING_KEYS and needs its own action. It is written only
    // when it is 'ScanTab', so that another start route isn't replaced.
    if (startsHere) dispatch(initialRouteName({ initialRouteName: 'SetsTab' }));
  };
  return (
    <div className={styles.reset}>
      <Button
        mode="text"
        textColor="var(--destructive-text)"
        disabled={isUntouched}
        onPress={() =>
          confirm({
            title: t(`${MENU}.resetConfirmTitle`),
            body: t(`${MENU}.resetConfirmBody`),
            confirmText: t(`${MENU}.resetConfirm`),
            icon: 'restore',
            destructive: true,
            onConfirm: reset,
          })
        }
      >
        {t(`${MENU}.resetToDefault`)}
      </Button>
      {dialog}
    </div>
  );
}
