/** Finds the screen that a notification opens. */
import { insideTab, type RootParams } from '@app/navigation/routes';
import { recordErrorOnce } from '@app/utils/logs';

export interface NotificationData {
  screen: string;
  /** An object, or its JSON text: a push service carries nothing else. */
  params?: unknown;
  /** The kind of event that it tells of. */
  type?: string;
}

type Destination = {
  [Name in keyof RootParams]: { name: Name; params?: RootParams[Name] };
}[keyof RootParams];

type Params = Record<string, unknown>;

/** Notifications about other people open in the tab for friends. */
const SOCIAL_KINDS: unknown[] = ['new_follower', 'trade_match', 'highlight', 'weekly_recap'];
const SOCIAL_SCREENS = ['Profile', 'PublicList', 'FriendsList', 'SocialHome', 'Trades'] as const;
const SCREENS = ['Card', 'Set', 'User', 'CollectionList', 'Watchlist'] as const;

export function parseNotificationParams(params: unknown): Params | undefined {
  let parsed = params;
  if (typeof params === 'string') {
    try {
      parsed = JSON.parse(params);
    } catch (error) {
      recordErrorOnce(error);
      return undefined;
    }
  }
  return parsed instanceof Object && !Array.isArray(parsed) ? (parsed as Params) : undefined;
}

/** Undefined when the notification leads nowhere, or to what is another user's. */
export function destinationOf(
  data: Partial<NotificationData> | null | undefined,
  userId: string | null,
): Destination | undefined {
  const params = parseNotificationParams(data?.params);
  const social = (screen: (typeof SOCIAL_SCREENS)[number] | 'Card', its = params): Destination => ({
    name: 'Tabs',
    // The sender gives the parameters that the screen reads.
    params: insideTab('FriendsTab', screen, its as never),
  });

  const socialScreen = SOCIAL_SCREENS.find((screen) => screen === data?.screen);
  if (socialScreen) return social(socialScreen);
  const screen = SCREENS.find((known) => known === data?.screen);
  if (!screen) return undefined;
  if (screen === 'User') {
    const isSomebody = params && ('userId' in params || 'username' in params);
    return isSomebody ? social('Profile') : { name: 'Tabs', params: insideTab('UserTab', 'User') };
  }
  if (screen === 'Card' && SOCIAL_KINDS.includes(data?.type)) {
    const itemId = params?.itemId ?? undefined;
    return itemId === undefined ? undefined : social('Card', { ...params, itemId: String(itemId) });
  }
  const isList = screen === 'CollectionList' || screen === 'Watchlist';
  if (isList && params && 'userId' in params && params.userId !== userId) return undefined;
  return { name: screen, params } as Destination;
}
