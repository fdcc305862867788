/*
 * Shows the cards that come with the request in a sheet, without fetching the list itself. The
 * host hands the request and a close function to Overlap, which passes a pressed card on to the
 * request's own callback.
 */
import { CARD_SHEET_PLACES, SocialCardList } from '@app/components/social/SocialCardList';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { useTranslation } from '@app/lib/i18n';
import type { OverlapPayload } from '@app/lib/sheets/profile';

/** The cards that another collector has and the user is looking for. */
export default function WatchlistOverlapSheet(props: HostedSheetProps<OverlapPayload>) {
  const { t } = useTranslation();
  return (
    <HostedSheet
      {...props}
      Content={Overlap}
      snapPoints={CARD_SHEET_PLACES}
      accessibilityLabel={t('screens:profile.overlapTitle')}
      testID="overlap-sheet"
    />
  );
}

function Overlap({ request, close }: SheetContentProps<OverlapPayload>) {
  const { t } = useTranslation();
  return (
    <SocialCardList
      title={t('screens:profile.overlapTitle')}
      cards={request.items}
      onPressCard={(itemId) => {
        // The sheet is told to close first, so it isn't left open over whatever the callback leads
        // to.
        close();
        request.onPressCard(itemId);
      }}
    />
  );
}
