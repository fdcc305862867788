import { vision } from '@platform/vision';
import { stillFrameMatchValues, type MatchConfidence } from '@app/config/scannerSettings';
import { pickPhoto } from '@app/lib/pickPhoto';
import { track } from '@app/lib/toolTelemetry';
import type { ScannerCallbacks } from './events';

/** Larger than what the detector looks at, so that a card in a corner can be cut out. */
const PHOTO = { width: 1440, height: 1920 };

interface Options {
  readonly callbacks: ScannerCallbacks;
  readonly matchConfidence: MatchConfidence;
  /** The scanner's present time with the camera. */
  readonly gen: number;
  /** Whether that time still lasts. */
  isCurrent(): boolean;
}

/** Lets the user choose a photo, and names the card on it. Call it straight from a tap. */
export async function scanPhoto({ callbacks, matchConfidence, gen, isCurrent }: Options): Promise<void> {
  try {
    const photo = await pickPhoto(PHOTO);
    if (!photo) return;
    callbacks.setLoadingJS(true);
    const image = await createImageBitmap(photo);
    const { width, height } = image;
    const [card] = await vision.detect(
      { image, area: { x: 0, y: 0, width, height } },
      { ...stillFrameMatchValues(matchConfidence), maxCards: 1, isLive: false },
    );
    if (!isCurrent()) return;
    track({ k: 'photo', outcome: 'started' });
    if (card?.matches.length) callbacks.processDetectionMatches([card.matches], false, gen, { photo: true });
    else callbacks.showToastOnJS(`screens:scanner.${card ? 'cardDetectedNoMatch' : 'noMatches'}`);
  } catch (error) {
    callbacks.recordErrorOnceOnJS(error);
    if (isCurrent()) callbacks.showToastOnJS('photo');
  } finally {
    callbacks.setLoadingJS(false);
  }
}
