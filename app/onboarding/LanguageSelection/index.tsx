/** The choice of the app's language: a page of the first run, and a screen of its own later. */
import { useContext, useState } from 'react';
import { setLanguage } from '@app/actions/languageActions';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { moveFocus } from '@app/components/ui/roving';
import { Scroller } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { getDeviceLanguage, i18n, switchLanguage, useTranslation } from '@app/lib/i18n';
import { featuresStep, getOnboardingAudience } from '@app/lib/onboarding/state';
import {
  OnboardingHero,
  OnboardingStepsContext,
  StepPage,
  useLeaveOnce,
  useOnboardingFlow,
  useStepAction,
} from '@app/onboarding/steps';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { allLanguages, type UiLanguage } from '@app/lib/i18n/allLanguages';
import styles from './LanguageSelection.module.css';

/** The device's own language comes first, then English, which many read. */
function likelyFirst(): UiLanguage[] {
  const likely = [getDeviceLanguage(), 'en'];
  const rank = ({ code }: UiLanguage) => (likely.includes(code) ? likely.indexOf(code) : likely.length);
  return allLanguages.toSorted((one, other) => rank(one) - rank(other));
}

export function LanguageSelection() {
  return useOnboardingFlow() ? <LanguageStep /> : <LanguageScreen />;
}

export default LanguageSelection;

/** The tapped row is marked at once, and the app speaks its language as soon as it can. */
function useChoice() {
  const current = useAppState(({ i18nReducer }) => i18nReducer.language);
  const [chosen, setChosen] = useState(current);
  async function choose(code: string): Promise<boolean> {
    setChosen(code);
    const isSpoken = await switchLanguage(code);
    // Unless another row has been tapped meanwhile.
    if (!isSpoken) setChosen((chosen) => (chosen === code ? i18n.language : chosen));
    return isSpoken;
  }
  return { chosen, choose };
}

/** The chosen language is kept when the user goes on. */
function LanguageStep() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const flow = useOnboardingFlow();
  const steps = useContext(OnboardingStepsContext);
  const { chosen, choose } = useChoice();

  const goOn = useLeaveOnce(() => {
    dispatch(setLanguage(chosen));
    flow?.push(steps[steps.indexOf('OnboardingLanguage') + 1] ?? featuresStep(getOnboardingAudience()));
  });
  useStepAction({ label: t('buttons.next'), icon: 'arrow-right', onPress: goOn });

  return (
    <StepPage hero={<OnboardingHero icon="translate" />} title={t('screens:languageSelection.title')}>
      <Languages chosen={chosen} onChoose={choose} />
    </StepPage>
  );
}

/** A tap is enough, except for those who have never chosen: they try before they decide. */
function LanguageScreen() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const hasSelected = useAppState(({ i18nReducer }) => i18nReducer.hasSelectedLanguage);
  const { chosen, choose } = useChoice();

  async function take(code: string) {
    if ((await choose(code)) && hasSelected) dispatch(setLanguage(code));
  }

  return (
    <>
      <Scroller contentClassName={styles.screen}>
        <Languages chosen={chosen} onChoose={take} />
      </Scroller>
      {!hasSelected && (
        <footer className={styles.footer}>
          <Button mode="contained" className={styles.next} onPress={() => dispatch(setLanguage(chosen))}>
            {t('buttons.next')}
          </Button>
        </footer>
      )}
    </>
  );
}

interface LanguagesProps {
  chosen: string;
  onChoose: (code: string) => Promise<unknown>;
}

function Languages({ chosen, onChoose }: LanguagesProps) {
  const { t } = useTranslation();
  const [languages] = useState(likelyFirst);
  return (
    <div
      role="radiogroup"
      aria-label={t('screens:languageSelection.title')}
      className={styles.list}
      onKeyDown={(event) => {
        // The browser would choose each language that is passed, and the app would speak it.
        if (event.key === 'Enter') (event.target as HTMLInputElement).click();
        else moveFocus(event, 'input');
      }}
    >
      {languages.map(({ code, name, nativeName, flag }) => (
        <label key={code} className={styles.row}>
          <input
            type="radio"
            name="language"
            aria-label={`${nativeName} (${name})`}
            checked={code === chosen}
            onChange={() => void onChoose(code)}
          />
          <span className={styles.flag} aria-hidden>
            {flag}
          </span>
          <CustomText numberOfLines={1} lang={code} className={styles.name}>
            {nativeName}
          </CustomText>
          <span className={styles.check} aria-hidden>
            <MaterialDesignIcons name="check" size={18} />
          </span>
        </label>
      ))}
    </div>
  );
}
