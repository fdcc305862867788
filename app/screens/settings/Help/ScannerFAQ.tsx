/*
 * Shows the scanner's single question and answer through QuestionPage, which adds the link to the
 * contact screen.
 */
import { useTranslation } from '@app/lib/i18n';
import { QuestionPage } from './Page';

export default function ScannerFAQ() {
  const { t } = useTranslation();
  return (
    <QuestionPage
      questions={[
        { question: t('screens:scannerFAQ.scanListSavedQ'), answer: t('screens:scannerFAQ.scanListSavedA') },
      ]}
      contactUs={t('screens:scannerFAQ.contactUs')}
    />
  );
}
