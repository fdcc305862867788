/** The drawn phone's camera: a video of what the user has chosen to hold before it, with a slightly moving hand. */
import type { CameraFeed, CameraSource } from '@platform/camera';
import type { DataManifest, HashSnapshot } from '@formats/cardData';
import { drawMeasuredCard } from './measuredCard';
import { binderPage, paintScene, type HeldCard, type Scene } from './scenes';

export type View = 'card' | 'page' | 'table' | 'front' | 'back';

const FRAMES_PER_SECOND = 30;

const canvas = document.createElement('canvas');
const feeds = new Set<CameraFeed>();
let pictures: ImageBitmap[] = [];
let view: View = 'card';
let isTaken = false;
let lamp = 0;

const store = '/stravo/storage/v1/object/public';

/** The numbers of all English cards that have a picture, from the file by which the scanner knows them. */
async function listCards(): Promise<number[]> {
  const read = async <Content>(address: string) => (await (await fetch(address)).json()) as Content;
  const { categories } = await read<DataManifest>(`${store}/data-manifest/v1/manifest.json`);
  const english = categories.find(({ categoryId }) => categoryId === 3)!;
  const { publicUrl } = english.files.find(({ fileType }) => fileType === 'hash')!;
  return (await read<HashSnapshot>(publicUrl)).cards.map(({ id }) => id);
}

let cards: Promise<number[]> | undefined;

/** Loads the pictures for a scene. Returns false when there is no such card. */
export async function showCard(wanted: View, card: string): Promise<boolean> {
  view = wanted;
  if (view === 'table') return true;
  if (view === 'front' || view === 'back') {
    pictures = [await drawMeasuredCard(view)];
    return true;
  }
  const chosen = Number(/\d+/.exec(card)?.[0]);
  const all = chosen && view === 'card' ? [chosen] : await (cards ??= listCards());
  const ids =
    all.length === 1
      ? all
      : Array.from({ length: view === 'page' ? 9 : 1 }, () => all[Math.floor(Math.random() * all.length)]!);
  const answers = await Promise.all(ids.map((id) => fetch(`${store}/assets/cards/${id}.webp`)));
  if (!answers.every(({ ok }) => ok)) return false;
  pictures = await Promise.all(answers.map(async (answer) => createImageBitmap(await answer.blob())));
  return true;
}

/** Simulates that another app takes the camera or releases it. */
export function setTaken(taken: boolean): void {
  isTaken = taken;
  if (taken) endStreams();
}

/** Ends all running video streams. */
export function endStreams(): void {
  for (const { stream } of feeds)
    for (const track of stream.getTracks()) {
      track.stop();
      track.dispatchEvent(new Event('ended'));
    }
}

function scene(time: number): Scene {
  // The hand moves a little all the time.
  const sway = (pace: number) => Math.sin(time / pace) + Math.sin(time / (pace * 0.37)) / 3;
  const light = 0.85 + 0.15 * lamp;
  if (view === 'table') return { cards: [], clutter: 9, light };
  if (view === 'page') return { cards: binderPage(pictures, 1 + sway(2300) * 0.5), light };
  // These lie on the table, since fingers would hide one of their edges.
  if (view === 'front' || view === 'back')
    return {
      cards: [{ picture: pictures[0], x: 0.5 + sway(1900) * 0.001, y: 0.86, width: 0.74, turn: 2 }],
      light,
    };
  const card: HeldCard = {
    picture: pictures[0],
    x: 0.5 + sway(1900) * 0.008,
    y: 0.82 + sway(2700) * 0.008,
    width: 0.62 + sway(3100) * 0.01,
    turn: 3 + sway(2500),
    lean: 0.02,
    isHeld: true,
  };
  return { cards: pictures.length > 0 ? [card] : [], clutter: 4, light };
}

/** Draws frames only while a stream is open. */
function drawFrames() {
  const running = [...feeds].filter(({ stream }) => stream.active);
  if (running.length === 0) return feeds.clear();
  const context = canvas.getContext('2d')!;
  paintScene(context as never, canvas.width, canvas.height, scene(performance.now()));
  setTimeout(drawFrames, 1000 / FRAMES_PER_SECOND);
}

const refuse = (name: string, message: string) => new DOMException(message, name);

/** Creates a new camera whenever the permission changes, since the app only notices another object. */
export function cameraWith(permission: PermissionState, isTurned: boolean): CameraSource {
  let state = permission;
  return {
    permission: async () => state,
    hasCamera: async () => true,
    async open() {
      if (state === 'prompt') state = confirm('Allow Varnelle to use the camera?') ? 'granted' : 'denied';
      if (state === 'denied') throw refuse('NotAllowedError', 'Permission denied');
      if (isTaken) throw refuse('NotReadableError', 'Could not start video source');
      [canvas.width, canvas.height] = isTurned ? [1280, 720] : [720, 1280];
      const feed: CameraFeed = {
        id: 'drawn',
        stream: canvas.captureStream(FRAMES_PER_SECOND),
        abilities: { torch: true, torchStrength: { min: 0, max: 1 }, focus: true },
        async apply({ torch, torchStrength }) {
          lamp = torchStrength ?? (torch === undefined ? lamp : Number(torch));
        },
      };
      if (pictures.length === 0) void showCard(view, '');
      const isFilming = feeds.size > 0;
      feeds.add(feed);
      if (!isFilming) drawFrames();
      return feed;
    },
  };
}
