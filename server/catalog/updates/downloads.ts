/**
 * The files that the app downloads whole: catalogue, prices, picture hashes and indexes of each category. They are
 * built at the first start, and rebuilt in the background when they are out of date.
 */
import { mkdir, readdir, readFile, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { CATEGORY_IDS, type CategoryId, type ManifestFileType } from '@formats/cardData';
import type { Clock } from '../../clock.ts';
import { writeAtomically } from '../../writeAtomically.ts';
import { DAY, dayOf, momentOf, momentText, type Moment } from '../moments.ts';
import { Pace } from '../pace.ts';
import { PRICING_END } from '../prices.ts';
import { CATEGORY_NAMES } from './categories.ts';

/**
 * The version of the made-up catalogue. Raise it with every change to its cards, prices or pictures: devices with an
 * older edition then download everything again, since updates only contain changes within one edition.
 */
export const EDITION = 5;

/** After how many days a file is rebuilt; "daily" means after each morning's price changes. */
const KINDS: Record<ManifestFileType, { ending: string; days: number | 'daily' }> = {
  catalog: { ending: 'sqlite', days: 7 },
  hash: { ending: 'json', days: 2 },
  values: { ending: 'json', days: 7 },
  'market-index': { ending: 'json', days: 'daily' },
  'set-index': { ending: 'json', days: 'daily' },
};
type FileType = ManifestFileType;

export interface Request {
  category: CategoryId;
  now: Moment;
  /** When this edition of the catalogue was published. */
  edition: Moment;
  pace: Pace;
  /** The text of the file that this one replaces, if there is one. */
  replaced(): Promise<string | undefined>;
}

export interface Content {
  /** The file contains all changes up to this moment. */
  upTo: Moment;
  /** For a catalogue file: it contains all price changes up to this moment. */
  valuesUpTo?: Moment;
  write(): AsyncIterable<Uint8Array | string>;
}

export type Contents = Record<FileType, (request: Request) => Content>;

export interface ListedFile extends Omit<Content, 'write'> {
  category: CategoryId;
  type: FileType;
  name: string;
  label: string;
  built: Moment;
  /** Unknown while the file is being built. */
  bytes?: number;
  /** The previous file. It is kept for clients that have read the manifest just before it was replaced. */
  replaced?: Pick<ListedFile, 'name' | 'upTo' | 'valuesUpTo'>;
}

interface Index {
  edition: number;
  /** When this edition was published. */
  since: Moment;
  files: ListedFile[];
}

interface Job {
  file: ListedFile;
  done: Promise<void>;
}

/**
 * Returns since when an edition has been out for all servers of the same users, given the moment that this server knows.
 * Phones with a catalogue from before that moment download everything again.
 */
export type PublishedSince = (edition: number, known: Moment) => Promise<Moment>;

interface Source {
  clock: Clock;
  contents: Contents;
  publishedSince?: PublishedSince;
}

export class Downloads {
  readonly #folder: string;
  readonly #source: Source;
  readonly #stop = new AbortController();
  #index: Index;
  #jobs: Job[] = [];

  private constructor(folder: string, source: Source, index: Index) {
    this.#folder = folder;
    this.#source = source;
    this.#index = index;
  }

  /**
   * Resolves as soon as every category has a catalogue, without which the app can't start. The other files are built
   * later.
   */
  static async open(folder: string, source: Source, say: (progress: string) => void): Promise<Downloads> {
    await mkdir(folder, { recursive: true });
    const index = await readIndex(folder, momentOf(source.clock.now()));
    index.since = (await source.publishedSince?.(EDITION, index.since)) ?? index.since;
    const downloads = new Downloads(folder, source, index);
    const isMissing = (category: CategoryId) => !downloads.#stored({ category, type: 'catalog' });
    if (CATEGORY_IDS.some(isMissing)) downloads.refresh();
    const needed = downloads.#jobs.filter(({ file }) => file.type === 'catalog' && isMissing(file.category));
    for (const { file, done } of needed) {
      say(`Card data: making the ${CATEGORY_NAMES[file.category]}`);
      await done;
    }
    return downloads;
  }

  /** When the present edition of the catalogue was published. */
  get edition(): Moment {
    return this.#index.since;
  }

  /** The files of a category. The first file of a kind is listed even while it is being built. */
  files(category: CategoryId): ListedFile[] {
    const coming = this.#jobs.map(({ file }) => file).filter((file) => !this.#stored(file));
    return [...this.#index.files, ...coming].filter((file) => file.category === category);
  }

  /** The path of a listed file, or of the one that it replaced. Waits until the file is complete. */
  async path(name: string): Promise<string | undefined> {
    await this.#jobs.find(({ file }) => file.name === name)?.done.catch(() => {});
    const isKept = this.#index.files.some((file) => file.name === name || file.replaced?.name === name);
    return isKept ? join(this.#folder, name) : undefined;
  }

  /** Rebuilds files that are out of date, unless that is under way. */
  refresh(): void {
    if (this.#jobs.length > 0 || this.#stop.signal.aborted) return;
    const now = momentOf(this.#source.clock.now());
    const outdated = (Object.keys(KINDS) as FileType[]).flatMap((type) =>
      CATEGORY_IDS.filter((category) => {
        const built = this.#stored({ category, type })?.built;
        return built === undefined || built > now || built < oldestUseful(type, now);
      }).map((category) => ({ category, type })),
    );
    let before = Promise.resolve();
    for (const { category, type } of outdated) {
      const { write, ...content } = this.#source.contents[type](this.#request(category, type, now));
      const label = momentText(now).replace(/\D/g, '').slice(0, 17);
      const name = `${type}-${category}-${label}.${KINDS[type].ending}`;
      const file: ListedFile = { ...content, category, type, name, label, built: now };
      before = before.then(() => this.#store(file, write()));
      this.#jobs.push({ file, done: before });
    }
    before
      .catch((error: unknown) => {
        if (!this.#stop.signal.aborted) console.error('The card data could not be built.', error);
      })
      .finally(() => (this.#jobs = []));
  }

  async close(): Promise<void> {
    this.#stop.abort();
    await this.#jobs.at(-1)?.done.catch(() => {});
  }

  #stored({ category, type }: Pick<ListedFile, 'category' | 'type'>): ListedFile | undefined {
    return this.#index.files.find((file) => file.category === category && file.type === type);
  }

  #request(category: CategoryId, type: FileType, now: Moment): Request {
    return {
      category,
      now,
      edition: this.edition,
      pace: new Pace(this.#stop.signal),
      replaced: async () => {
        const old = this.#stored({ category, type });
        return old && readFile(join(this.#folder, old.name), 'utf8');
      },
    };
  }

  async #store(file: ListedFile, content: AsyncIterable<string | Uint8Array>) {
    const path = join(this.#folder, file.name);
    await writeAtomically(path, content);
    const old = this.#stored(file);
    const others = this.#index.files.filter((other) => other !== old);
    const replaced = old && { name: old.name, upTo: old.upTo, valuesUpTo: old.valuesUpTo };
    const stored = { ...file, bytes: (await stat(path)).size, replaced };
    this.#index = { ...this.#index, files: [...others, stored] };
    await writeAtomically(join(this.#folder, INDEX), JSON.stringify(this.#index));
    if (old?.replaced) await rm(join(this.#folder, old.replaced.name), { force: true });
  }
}

/** Files that were built before the returned moment are out of date. */
function oldestUseful(type: FileType, now: Moment): Moment {
  const { days } = KINDS[type];
  return days === 'daily' ? dayOf(now - PRICING_END) * DAY + PRICING_END : now - days * DAY;
}

const INDEX = 'index.json';

/** Reads which files of this edition are complete, and deletes everything else in the folder. */
async function readIndex(folder: string, now: Moment): Promise<Index> {
  const names = await readdir(folder);
  const stored = await readFile(join(folder, INDEX), 'utf8')
    .then((text) => JSON.parse(text) as Index)
    .catch(() => undefined);
  const index = stored?.edition === EDITION ? stored : { edition: EDITION, since: now, files: [] };
  const files: ListedFile[] = [];
  for (const file of index.files) {
    const size = names.includes(file.name) ? (await stat(join(folder, file.name))).size : undefined;
    if (size === file.bytes) files.push(file);
  }
  const kept = [INDEX, ...files.flatMap(({ name, replaced }) => [name, replaced?.name])];
  for (const name of names) if (!kept.includes(name)) await rm(join(folder, name), { recursive: true });
  return { ...index, files };
}
