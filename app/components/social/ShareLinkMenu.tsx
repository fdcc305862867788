/*
 * Offers a menu with two ways to share, and ties it to the user's own profile, lists and
 * watchlists. The chosen mode goes up from the menu to ShareOwn, which gets the questions for that
 * mode and hands both to the sharing function. The exported buttons for own things supply just a
 * label key and that function.
 */
import { ActionMenu } from '@app/components/ui/SelectMenu';
import { useTranslation } from '@app/lib/i18n';
import {
  shareOwnList,
  shareOwnProfile,
  shareOwnWatchlist,
  type ShareAsks,
  type ShareMode,
} from '@app/lib/sharing/shareLinks';
import { useShareDialogs } from './useShareDialogs';

interface Props {
  /** Says what is shared. */
  accessibilityLabel: string;
  onShare: (mode: ShareMode) => void;
}

/** Copies a link or hands it to another app. */
export function ShareLinkMenu({ accessibilityLabel, onShare }: Props) {
  const { t } = useTranslation();
  return (
    <ActionMenu
      icon="share-variant"
      accessibilityLabel={accessibilityLabel}
      actions={[
        { title: t('social.share.copyLink'), icon: 'content-copy', onPress: () => onShare('copy') },
        { title: t('social.share.shareVia'), icon: 'share-variant', onPress: () => onShare('sheet') },
      ]}
    />
  );
}

/** A share menu for the user's own profile, list or watchlist, with the questions that may come before sharing. */
function ShareOwn({ label, share }: { label: string; share: (asks: ShareAsks, mode: ShareMode) => void }) {
  const { t } = useTranslation();
  // The dialog has to be rendered below, or a question asked while sharing would have nowhere to
  // appear.
  const { asksFor, dialog } = useShareDialogs();
  return (
    <>
      <ShareLinkMenu accessibilityLabel={t(label)} onShare={(mode) => share(asksFor(mode), mode)} />
      {dialog}
    </>
  );
}

/**
 * Sharing a profile takes only the confirmKeyed question, whereas a list or a watchlist is given
 * the whole set.
 */
export const ShareOwnProfileButton = () => (
  <ShareOwn
    label="social.share.profileA11y"
    share={({ confirmKeyed }, mode) => void shareOwnProfile(confirmKeyed, mode)}
  />
);

export const ShareOwnListButton = ({ listId }: { listId: string }) => (
  <ShareOwn label="social.share.listA11y" share={(asks, mode) => void shareOwnList(listId, asks, mode)} />
);

export const ShareOwnWatchlistButton = ({ watchlistId }: { watchlistId: string }) => (
  <ShareOwn
    label="social.share.watchlistA11y"
    share={(asks, mode) => void shareOwnWatchlist(watchlistId, asks, mode)}
  />
);
