/** The sounds of a scan. They are silent until they are loaded, and again once they are released. */
import { openChimePlayer, type ChimePlayer } from '@platform/chimes';
import { recordErrorOnce } from '@app/utils/logs';

/** "high" for a card that is worth more than the user's threshold. */
type ChimeKind = 'normal' | 'high';

let player: ChimePlayer | null = null;

export function initSound(): void {
  try {
    player ??= openChimePlayer();
  } catch (error) {
    recordErrorOnce(error);
  }
}

export function playSound(kind: ChimeKind = 'normal'): void {
  try {
    player?.play(kind === 'high' ? 'high' : 'short');
  } catch (error) {
    recordErrorOnce(error);
  }
}

export function releaseSound(): void {
  player?.release();
  player = null;
}
