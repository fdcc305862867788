import { useTranslation } from '@app/lib/i18n';
import { QuestionPage } from './Page';

const QUESTIONS = [
  'ratios',
  'angles',
  'grade',
  'gem',
  'back',
  'accuracy',
  'vary',
  'borderless',
  'compare',
  'tilt',
  'slab',
  'japanese',
  'otherTcg',
  'saved',
];

export default function CenteringFAQ() {
  const { t } = useTranslation();
  // The answers name buttons of the tool, by the same texts as on the buttons.
  const buttons = { scanBack: t('screens:centering.scanBack'), export: t('screens:centering.export.button') };
  return (
    <QuestionPage
      questions={QUESTIONS.map((name) => ({
        question: t(`screens:centeringFAQ.${name}Q`),
        answer: t(`screens:centeringFAQ.${name}A`, buttons),
      }))}
      contactUs={t('screens:centeringFAQ.contactUs')}
    />
  );
}
