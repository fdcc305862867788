/**
 * What came to the front of a stack and what left it. The library forgets a screen the moment it is closed; here it is
 * remembered as it was last drawn, until its way out is over. Kept outside React's state, since a stack must already
 * know of a change when it first draws it.
 */
import type { Way } from './transition';

interface Scene {
  route: { key: string };
}

/** One screen takes the place of another, which is seen until that is over. */
export interface Change<Drawn> {
  former: Drawn;
  /** Undefined while a finger moves the screen. */
  way?: Way;
}

export interface Changes<Drawn> {
  /** The change that these screens, the front one last, are part of. */
  to(scenes: readonly Drawn[]): Change<Drawn> | undefined;
  /** Keeps what is on the screen now. */
  drawn(scenes: readonly Drawn[], change: Change<Drawn> | undefined): void;
  begin(change: Change<Drawn>): void;
  end(): void;
}

export function createChanges<Drawn extends Scene>(): Changes<Drawn> {
  let before: readonly Drawn[] = [];
  let underWay: Change<Drawn> | undefined;

  const has = (scenes: readonly Drawn[], { route }: Drawn) =>
    scenes.some((scene) => scene.route.key === route.key);

  return {
    to(scenes) {
      const front = scenes.at(-1)!;
      const former = before.at(-1);
      if (!former || former.route.key === front.route.key) return underWay;
      if (has(scenes, former)) return { former, way: 'enter' };
      return { former, way: has(before, front) ? 'leave' : 'fade' };
    },
    drawn(scenes, change) {
      before = scenes;
      underWay = change;
    },
    begin(change) {
      underWay = change;
    },
    end() {
      underWay = undefined;
    },
  };
}
