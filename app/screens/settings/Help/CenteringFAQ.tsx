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
  const { t } = useTranslation('screens');
  // In the words of the tool's own buttons.
  const buttons = { scanBack: t('centering.scanBack'), export: t('centering.export.button') };
  return (
    <QuestionPage
      questions={QUESTIONS.map((name) => ({
        question: t(`centeringFAQ.${name}Q`),
        answer: t(`centeringFAQ.${name}A`, buttons),
      }))}
      contactUs={t('centeringFAQ.contactUs')}
    />
  );
}
