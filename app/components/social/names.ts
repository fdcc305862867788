import type { Translate } from '@app/lib/i18n';
import type { UserCard } from '@app/services/social';

type Named = Pick<UserCard, 'username' | 'usernameHidden'>;

/** As lists of people name them. */
export const displayName = ({ username, usernameHidden }: Named, t: Translate): string =>
  usernameHidden || !username ? t('social.hiddenUsername') : username;

/** As sentences name them: "@ash". */
export const actorName = ({ username, usernameHidden }: Named, fallback: string): string =>
  usernameHidden || !username ? fallback : `@${username}`;

/** What somebody else's list is called; null where it has no name, or moderators withhold it. */
export const listName = ({ name, textHidden }: { name: string | null; textHidden: boolean }): string | null =>
  (!textHidden && name) || null;
