import { useTranslation } from '@app/lib/i18n';
import { QuestionPage } from './Page';

export default function ScannerFAQ() {
  const { t } = useTranslation('screens');
  return (
    <QuestionPage
      questions={[{ question: t('scannerFAQ.scanListSavedQ'), answer: t('scannerFAQ.scanListSavedA') }]}
      contactUs={t('scannerFAQ.contactUs')}
    />
  );
}
