import { getProfileById, SocialError, type FollowListKind } from '@app/services/social';

type FollowCounts = Readonly<Record<FollowListKind, number>>;

const UNKNOWN = { followerCount: null, followingCount: null };

/** How many follow a user, and how many that user follows. Fails where the backend doesn't tell. */
export async function readFollowCounts(userId: string): Promise<FollowCounts> {
  const answer = await getProfileById(userId);
  const { followerCount, followingCount } = answer.status === 'ok' ? answer.profile : UNKNOWN;
  if (followerCount === null || followingCount === null)
    throw new SocialError('a profile without follow counts', 'unavailable', '');
  return { followers: followerCount, following: followingCount };
}
