import type { Translate } from '@app/lib/i18n';
import type { UserCard } from '@app/services/social';

type Named = Pick<UserCard, 'username' | 'usernameHidden'>;

/** The name of a collector in lists of people. */
export const displayName = ({ username, usernameHidden }: Named, t: Translate): string =>
  usernameHidden || !username ? t('social.hiddenUsername') : username;

/** The name of a collector within a sentence, such as "@ash". */
export const actorName = ({ username, usernameHidden }: Named, fallback: string): string =>
  usernameHidden || !username ? fallback : `@${username}`;

/** The name of somebody else's list. Null where it has none, or moderators withhold it. */
export const listName = ({ name, textHidden }: { name: string | null; textHidden: boolean }): string | null =>
  (!textHidden && name) || null;
