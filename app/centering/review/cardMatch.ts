/** Which card of the catalogue is under review: as its front was recognised, or as the user chose it. */
import type { Match } from '@platform/vision';
import { ensureItems, peekItem } from '@app/lib/catalog/itemCache';
import { isEreaderCard } from '@app/lib/centering/ereader';
import { withMatchLayout, type CenteringLock } from '@app/lib/centering/faces';
import type { CardLayout } from '@app/lib/centering/geometry';
import { withLayout } from '@app/lib/centering/history';
import { identify } from '@app/lib/centering/identify';
import { buildMatch, buildMatchFromCard, candidateIds, matchCandidateIds } from '@app/lib/centering/match';
import type { FaceId } from '@app/lib/centering/slotRule';
import type { CenteringMatch } from '@app/lib/centering/storage';
import { noteChoice } from '@app/lib/openChoices';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { recordErrorOnce } from '@app/utils/logs';
import { NO_CARDS, shownMatch, type ReviewState } from './state';

interface Listeners {
  /** The chosen card tells how its front is judged. */
  chooseLayout: (layout: CardLayout, face: FaceId) => void;
  onChoice: () => void;
}

export function createCardMatch(review: ReviewState, { chooseLayout, onChoice }: Listeners) {
  /** Goes up whenever the card changes or is recognised anew: answers to earlier requests are stale. */
  let turn = 0;
  review.watch(() => noteChoice('centering', !review.value.isLive && review.value.candidates.length > 0));

  /** Returns a function that tells whether the card is still the one of now. */
  function followTurn() {
    const own = turn;
    return () => own === turn;
  }

  function nextTurn() {
    turn++;
    return followTurn();
  }

  function choose(match: CenteringMatch | null) {
    if (match && isEreaderCard(match.id, peekItem)) chooseLayout('ereader', 'front');
    review.change({ chosen: match, candidates: NO_CARDS });
    onChoice();
  }

  function followMatch(lock: CenteringLock, matches: readonly Match[]) {
    const { front, open } = review.value;
    if (open || front?.source.kind !== 'lock' || front.source.payload !== lock) return;
    const { layout } = withMatchLayout(lock, shownMatch(review.value)?.id, candidateIds(matches));
    if (layout === lock.layout) return;
    const history = withLayout(front.history, lock.layout, layout);
    front.live.set(history.at(-1)!);
    review.change({ front: { ...front, history, meta: { ...front.meta, detectedLayout: layout } } });
  }

  return {
    /** Another card comes under review. Returns a function that tells whether it is still that one. */
    nextTurn,

    /** Names the front, and lets its card tell the layout. */
    async recognise(lock: CenteringLock): Promise<CenteringMatch | undefined> {
      const isCurrent = nextTurn();
      review.change({ recognised: undefined, chosen: undefined, candidates: NO_CARDS });
      const matches = await identify(lock.card);
      if (!isCurrent()) return undefined;
      const ids = candidateIds(matches);
      if (!ids.every((id) => peekItem(id))) {
        await ensureItems(ids).catch(recordErrorOnce);
        if (!isCurrent()) return undefined;
      }
      const { defaultVariant } = getScannerSettings();
      const recognised = buildMatch(matches, peekItem, defaultVariant);
      const { open, chosen } = review.value;
      const candidates = open || chosen !== undefined ? NO_CARDS : matchCandidateIds(matches, peekItem);
      review.change({ recognised, candidates });
      followMatch(lock, matches);
      return shownMatch(review.value);
    },

    choose,

    async chooseCard(id: string) {
      const isCurrent = followTurn();
      const { defaultVariant } = getScannerSettings();
      if (!peekItem(id)) await ensureItems([id]).catch(recordErrorOnce);
      const match = buildMatchFromCard(id, peekItem, defaultVariant);
      if (match && isCurrent()) choose(match);
    },
  };
}
