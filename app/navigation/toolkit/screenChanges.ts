/**
 * Tracks which screen came to the front of a stack and which one left it, for the transition between them. The library
 * forgets a screen the moment it is closed; here it is kept as it was last drawn until its transition is over. Kept
 * outside React's state, since a stack must already know of a change when it first draws it.
 */
import type { Way } from './transition';

interface Scene {
  route: { key: string };
}

/** The transition from one screen to another, during which both are seen. */
interface Change<Drawn> {
  former: Drawn;
  /** Undefined while a finger moves the screen. */
  way?: Way;
}

interface ScreenChanges<Drawn> {
  /** The transition to these screens, the front one last, if there is one. */
  to(scenes: readonly Drawn[]): Change<Drawn> | undefined;
  /** To be called after each drawing, with what was drawn. */
  drawn(scenes: readonly Drawn[], change: Change<Drawn> | undefined): void;
  begin(change: Change<Drawn>): void;
  end(): void;
}

export function trackScreenChanges<Drawn extends Scene>(): ScreenChanges<Drawn> {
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
