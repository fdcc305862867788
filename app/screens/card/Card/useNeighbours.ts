/*
 * Loads the items around the position once the app is idle, then prepares the pictures of the next
 * and the previous card, and releases them when the list or the position changes.
 */
import { useEffect } from 'react';
import { whenIdle } from '@platform/idle';
import { preparePicture } from '@platform/pictures';
import { imageUrl } from '@app/lib/catalog/images';
import { ensureItems, peekItem } from '@app/lib/catalog/itemCache';
import { recordErrorOnce } from '@app/utils/logs';
import { neighbourIds, type Place } from './place';

const WITHIN_MS = 500;

/** Has the cards on both sides ready, so that a step to one of them never waits. */
export function useNeighbours({ ids, position }: Place): void {
  useEffect(() => {
    if (!ids?.length) return;
    // A load that has begun isn't stopped by the clean-up. Without this flag its late answer would
    // prepare pictures that no clean-up releases any more.
    let isCurrent = true;
    let pictures: (() => void)[] = [];
    const cancel = whenIdle(() => {
      ensureItems(neighbourIds(ids, position)).then(() => {
        if (!isCurrent) return;
        const addresses = [ids[position + 1], ids[position - 1]].map((id) =>
          imageUrl(peekItem(id), 'detail'),
        );
        pictures = addresses.flatMap((address) => (address ? preparePicture(address) : []));
      }, recordErrorOnce);
    }, WITHIN_MS);
    return () => {
      isCurrent = false;
      cancel();
      for (const letGo of pictures) letGo();
    };
  }, [ids, position]);
}
