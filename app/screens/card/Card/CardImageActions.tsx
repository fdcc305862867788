/*
 * Puts the watchlist and share buttons on a card's image. Sharing builds a translated text around
 * the card's link, opens the share dialog and logs the outcome.
 */
import { share } from '@app/lib/sharing/share';
import { WatchlistIcon } from '@app/components/cards';
import { IconButton } from '@app/components/ui/IconButton';
import { SITE, WEB_HOST } from '@app/config/product';
import { useTranslation } from '@app/lib/i18n';
import { logShare } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './Card.module.css';

interface Props {
  cardId: string;
  cardName: string;
}

export function CardImageActions({ cardId, cardName }: Props) {
  const { t } = useTranslation();

  async function shareCard() {
    // The same sentence serves twice with different links: the body is built from `SITE`, the
    // subject from `WEB_HOST`.
    const textWith = (link: string) => t('components.headerCard.shareCard', { cardName, url: link });
    const answer = await share({
      text: textWith(`${SITE}/card/${cardId}`),
      subject: textWith(`${WEB_HOST}/card/${cardId}`),
    });
    // A dismissed share is logged too, marked by the last argument. If `share` rejects, this line
    // is skipped and the button's handler records the error.
    logShare('card', undefined, answer === 'dismissed');
  }

  return (
    <div className={styles.actions}>
      <WatchlistIcon cardId={cardId} size={28} />
      <IconButton
        icon="share-variant"
        accessibilityLabel={t('components.headerCard.shareA11y')}
        onPress={() => void shareCard().catch(recordErrorOnce)}
      />
    </div>
  );
}
