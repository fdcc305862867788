/** A measured face with its eight lines, which fingers and screen readers can move. */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import {
  AMBER_DASH,
  LINE_HALO_STROKE,
  LINE_STROKE,
  makeTransform,
  type EditorTransform,
  type LineTone,
} from '@app/lib/centering/drawnLines';
import { sideOf } from '@app/lib/centering/geometry';
import type { FaceState } from '@app/lib/centering/history';
import type { FaceId } from '@app/lib/centering/slotRule';
import { outerLineToneOf } from '@app/lib/centering/storedPictures';
import { useTranslation } from '@app/lib/i18n';
import { lendAddress } from '../lendAddress';
import type { ReviewedFace } from '../review/face';
import { coloursOf, drawHandles, drawLines, GROUPS } from './drawEditor';
import {
  clampView,
  containFit,
  dragged,
  HANDLE_RING_STROKE,
  LOUPE_R,
  loupeCentre,
  loupeTransform,
  pickHandle,
  pictureBox,
  WHOLE,
  zoomAround,
  type Handle,
  type Point,
  type Size,
  type View,
} from './editorMath';
import styles from './Editor.module.css';
import { followFingers } from './followFingers';
import { SideAdjusters } from './SideAdjusters';

interface Props {
  face: ReviewedFace;
  /** Called once for each change, when the finger has left. */
  onEdited: (face: FaceId) => void;
  /**
   * Also keeps a finger from taking hold of a line, so that it moves the picture instead.
   */
  linesHidden: boolean;
}

/**
 * What a one-finger gesture started from. Each move is worked out from this snapshot and the whole
 * travel, so errors don't add up and a pinch can put the line back.
 */
interface Drag {
  /**
   * Null when the finger met no line; it then moves the picture.
   */
  readonly handle: Handle | null;
  readonly before: FaceState;
  readonly view: View;
  finger: Point;
}

/**
 * React makes the elements, and draw() then writes their positions straight into the DOM. The view
 * and the gesture live in refs, so changing them renders nothing and has to be followed by a
 * draw(). The lines live in face.live, whose watcher draws by itself.
 */
export function CenteringEditor({ face, onEdited, linesHidden }: Props) {
  const room = useRef<HTMLDivElement>(null);
  const photo = useRef<SVGImageElement>(null);
  const drawing = useRef<SVGSVGElement>(null);
  const loupe = useRef<SVGGElement>(null);
  const { t } = useTranslation();
  const { address, tone, isMissing } = usePicture(face);
  const image = { width: face.meta.imageW, height: face.meta.imageH };
  const view = useRef(WHOLE);
  const drag = useRef<Drag>(undefined);
  // The view at the start of the pinch. Its factors count from there, so they are applied to this
  // and not to the current view.
  const pinchedFrom = useRef(WHOLE);

  // Cached: each move changes the figures above, so that reading the size would force a layout.
  const known = useRef<Size>(undefined);
  // Needs the mounted room. Whoever expects another size has to clear the cache first, as the
  // resize observer does.
  const measure = () =>
    (known.current ??= { width: room.current!.clientWidth, height: room.current!.clientHeight });

  // Draws everything anew from the refs and face.live, so it can be called after any change and as
  // often as needed.
  const draw = useEffectEvent(() => {
    const { lines, flags } = face.live.value;
    const size = measure();
    // From measured figures to the screen: the picture is fitted into the room, then the view's
    // zoom and shift come on top.
    const to = makeTransform(containFit(image, size), face.meta, view.current);
    const root = drawing.current!;
    placePicture(photo.current, to, image);
    const handle = drag.current?.handle ?? null;
    drawLines(root.querySelector('[data-layer="face"]')!, lines, flags, to);
    drawHandles(root, lines, flags, to, handle);
    const lens = loupe.current!;
    lens.toggleAttribute('data-shown', handle !== null);
    // What the loupe last showed may stay in it, since without data-shown nobody is meant to see
    // it.
    if (!handle) return;
    const centre = loupeCentre(drag.current!.finger, size);
    const near = loupeTransform(centre, handle, lines, to);
    placePicture(lens.querySelector('image'), near, image);
    // The loupe holds the same line paths as the face layer, so the same function fills both, here
    // with the loupe's own transform.
    drawLines(lens, lines, flags, near);
    for (const circle of lens.querySelectorAll('circle')) {
      circle.setAttribute('cx', String(centre.x));
      circle.setAttribute('cy', String(centre.y));
    }
    for (const cross of lens.querySelectorAll('[data-part="cross"]'))
      cross.setAttribute('d', crossAt(centre));
  });

  const begin = useEffectEvent((at: Point) => {
    // Uses the view as it is drawn now, so the point is compared with the lines where the user
    // sees them.
    const to = makeTransform(containFit(image, measure()), face.meta, view.current);
    const before = face.live.value;
    const handle = linesHidden ? null : pickHandle(at, before.lines, to);
    drag.current = { handle, before, view: view.current, finger: at };
    // The loupe appears at the first touch, before any movement.
    draw();
  });

  const move = useEffectEvent((at: Point, travel: Point) => {
    const current = drag.current;
    // The finger left over from a pinch still reports moves. They do nothing until all fingers
    // have left and a new one begins.
    if (!current) return;
    // Has to come before live.set, since the draw that follows reads it to place the loupe.
    current.finger = at;
    const size = measure();
    const placement = containFit(image, size);
    if (!current.handle) {
      const { scale, tx, ty } = current.view;
      // The travel is added to the shift at the start: a tx of 10 and a travel of 25 give 35,
      // whatever the moves between were, and then the limits apply.
      view.current = clampView({ scale, tx: tx + travel.x, ty: ty + travel.y }, placement, image, size);
      return draw();
    }
    // The lines as they were at the start, because the travel is the whole way since then. Taking
    // the live ones would count earlier moves again.
    const { lines, flags, layout } = current.before;
    const to = makeTransform(placement, face.meta, view.current);
    const side = sideOf(current.handle.line);
    // No draw() here: the watcher on face.live does it. Only the side of the held line is marked
    // as edited.
    face.live.set({
      lines: dragged(lines, current.handle, travel, to),
      flags: { ...flags, [side]: { ...flags[side], edited: true } },
      layout,
    });
  });

  const end = useEffectEvent(() => {
    const done = drag.current;
    // Cleared before drawing, which is what hides the loupe and the marked handle.
    drag.current = undefined;
    draw();
    // Compared by identity: a touch without a move sets nothing, so the same object is still there
    // and no edit is reported. After a pinch there is no drag left to report.
    if (done?.handle && done.before !== face.live.value) onEdited(face.meta.face);
  });

  const beginPinch = useEffectEvent(() => {
    // A second finger starts a zoom, so the line goes back to where the first finger found it.
    if (drag.current?.handle) face.live.set(drag.current.before);
    // From here on, moves and the end of this gesture find no drag, so the line that was put back
    // isn't reported as edited.
    drag.current = undefined;
    // The view is taken as it stands, and the zoom goes on from it.
    pinchedFrom.current = view.current;
    draw();
  });
  const pinch = useEffectEvent((from: Point, at: Point, factor: number) => {
    const size = measure();
    // Factors of 1.2 and then 1.5 zoom to 1.5 times the view at the start. Based on the current
    // view they would make 1.8.
    const next = zoomAround(pinchedFrom.current, from, at, factor);
    view.current = clampView(next, containFit(image, size), image, size);
    draw();
  });

  // Listens once for as long as the editor is mounted. The effect events see the props of the
  // latest render, so no dependencies are needed, and the function returned by followFingers takes
  // the listeners off again.
  useEffect(
    () =>
      followFingers(room.current!, {
        begin: (at) => begin(at),
        move: (at, travel) => move(at, travel),
        end: () => end(),
        beginPinch: () => beginPinch(),
        pinch: (from, at, factor) => pinch(from, at, factor),
      }),
    [],
  );

  const { live } = face;
  // Another face starts with the whole picture and no gesture. As a layout effect it draws before
  // the browser paints, so the paths aren't seen without their positions.
  useLayoutEffect(() => {
    view.current = WHOLE;
    drag.current = undefined;
    known.current = undefined;
    draw();
    const observer = new ResizeObserver(() => {
      // A new size also ends any zoom, as the shift was limited for the old room.
      view.current = WHOLE;
      known.current = undefined;
      draw();
    });
    observer.observe(room.current!);
    const stop = live.watch(() => draw());
    return () => {
      observer.disconnect();
      stop();
    };
  }, [live]);
  // The image elements exist only once there is an address, and a new one has no position until it
  // is drawn.
  useLayoutEffect(() => draw(), [address]);

  const colours = coloursOf(tone);
  // Used twice, in the face layer and in the loupe. Paths are found by their data attributes, so
  // renaming one here has to be matched where they are drawn.
  const lines = (
    <>
      <path data-part="line" data-group="amber" className={styles.halo} strokeWidth={LINE_HALO_STROKE} />
      {GROUPS.map((group) => (
        <path
          key={group}
          data-part="line"
          data-group={group}
          stroke={colours[group].line}
          strokeWidth={LINE_STROKE}
          strokeDasharray={group === 'amber' ? AMBER_DASH.join() : undefined}
        />
      ))}
    </>
  );
  return (
    <div ref={room} className={styles.editor} data-testid="centering-editor">
      <svg className={styles.drawing} aria-hidden>
        {address && <image ref={photo} href={address} preserveAspectRatio="none" />}
      </svg>
      <svg ref={drawing} className={styles.drawing} aria-hidden data-hidden={linesHidden || undefined}>
        <g data-layer="face" className={styles.lines}>
          {lines}
        </g>
        <g className={styles.lines}>
          {GROUPS.map((group) => (
            <g key={group}>
              <path
                data-part="ring"
                data-group={group}
                stroke={colours[group].rim}
                strokeWidth={HANDLE_RING_STROKE + 2}
              />
              <path
                data-part="ring"
                data-group={group}
                stroke={colours[group].handle}
                strokeWidth={HANDLE_RING_STROKE}
              />
              <path
                data-part="pill"
                data-group={group}
                fill={colours[group].handle}
                stroke={colours[group].rim}
                strokeWidth={2}
              />
              <path data-part="mark" data-group={group} stroke={colours[group].rim} strokeWidth={1.5} />
            </g>
          ))}
        </g>
        <g ref={loupe} className={styles.loupe}>
          <clipPath id="centering-loupe">
            <circle r={LOUPE_R} />
          </clipPath>
          <g clipPath="url(#centering-loupe)">
            <circle r={LOUPE_R} className={styles.ground} />
            {address && <image href={address} preserveAspectRatio="none" />}
            <g className={styles.lines}>{lines}</g>
            <path data-part="cross" stroke="#000000cc" strokeWidth={3} />
            <path data-part="cross" stroke="#fff" strokeWidth={1} />
          </g>
          <circle r={LOUPE_R} fill="none" stroke="#000000cc" strokeWidth={5} />
          <circle r={LOUPE_R} fill="none" stroke="#fff" strokeWidth={2} />
        </g>
      </svg>
      {isMissing && <span className={styles.missing}>{t('screens:centering.imageMissing')}</span>}
      {!linesHidden && <SideAdjusters face={face} onEdited={onEdited} />}
    </div>
  );
}

/**
 * Does nothing while the image element isn't there, which is the case until the address has come.
 */
function placePicture(element: Element | null, to: EditorTransform, image: Size) {
  for (const [name, value] of Object.entries(pictureBox(to, image)))
    element?.setAttribute(name, String(value));
}

/** A cross with a gap in its middle, which leaves the line visible. */
const crossAt = ({ x, y }: Point): string =>
  `M${x - 13} ${y}h8M${x + 5} ${y}h8M${x} ${y - 13}v8M${x} ${y + 5}v8`;

interface ShownPicture {
  address?: string;
  tone: LineTone;
  /** The photo was deleted or can't be read. */
  isMissing?: boolean;
}

/** The photo's address, for as long as it is shown, and what lines can be seen on it. */
function usePicture({ picture, meta }: ReviewedFace): ShownPicture {
  // Keeps the picture that the address belongs to, so that a render for the next picture can tell
  // that this is the old one.
  const [shown, setShown] = useState<ShownPicture & { of: typeof picture }>();
  useEffect(
    () =>
      lendAddress(picture, async (address, file) => {
        // White until the photo has been looked at, so the lines needn't wait for it.
        setShown({ of: picture, address, tone: 'white', isMissing: !file });
        if (!file) return;
        const tone = await outerLineToneOf(file, meta);
        // Another address may have come while the tone was worked out; a late answer is then
        // dropped.
        setShown((now) => (now?.address === address ? { ...now!, tone } : now));
      }),
    [picture, meta],
  );
  // When the picture changes, the first render comes before the effect. Without this check it
  // would show the old photo under the new lines.
  return shown?.of === picture ? shown : { tone: 'white' };
}
