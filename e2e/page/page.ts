// Hands the platform's abilities, the app's catalogue, the user's collection and the services to journeys and
// measurements: `await platform('sqlite')`, `await catalog('search')`, `await collection()`, `await backend()` inside
// a page.
import { follow } from './follow';

const abilities = import.meta.glob('../../platform/*/index.ts');
const catalogModules = import.meta.glob([
  '../../app/lib/catalog/*.ts',
  '../../app/lib/catalog/*/index.ts',
  '../../app/lib/catalog/{bootstrap,db,market,otherVersions}/*.ts',
  '!**/*.test.ts',
]);

declare global {
  /** The ability of that folder; name its type, as in `platform<typeof import('@platform/sqlite')>('sqlite')`. */
  var platform: <Ability>(name: string) => Promise<Ability>;
  /** The module of that name in `lib/catalog`, likewise. Load the key values first. */
  var catalog: <Module>(name: string) => Promise<Module>;
  /** The user's collection. Its stored data are loaded when this resolves. */
  var collection: () => Promise<typeof import('./collection')>;
  /** The cells of card lists, with the same data. */
  var cells: () => Promise<typeof import('./cells')>;
  /** The calls of the services, with the stored session. */
  var backend: () => Promise<typeof import('./backend')>;
  /** The app's store with all its workers. A page can use either this or `collection`. */
  var collector: () => Promise<typeof import('./collector')>;
  var followHook: typeof follow;
  /** Resolves when the page is idle, and everything that a change leads to has rendered. */
  var settled: () => Promise<void>;
}

globalThis.followHook = follow;
globalThis.settled = () => new Promise((resolve) => requestIdleCallback(() => resolve()));

globalThis.platform = async <Ability>(name: string) => {
  const load = abilities[`../../platform/${name}/index.ts`];
  if (!load) throw new Error(`no ability called ${name}`);
  return (await load()) as Ability;
};

globalThis.catalog = async <Module>(name: string) => {
  const folder = '../../app/lib/catalog';
  const load = catalogModules[`${folder}/${name}.ts`] ?? catalogModules[`${folder}/${name}/index.ts`];
  if (!load) throw new Error(`the catalogue has no module called ${name}`);
  return (await load()) as Module;
};

const loadStored = async () => {
  const { loadKeyValues } = await platform<typeof import('@platform/keyValue')>('keyValue');
  const { prepareResident } = await platform<typeof import('@platform/sqlite')>('sqlite');
  await Promise.all([loadKeyValues(), prepareResident('userdata.db')]);
};

globalThis.collection = async () => {
  await loadStored();
  return import('./collection');
};

globalThis.cells = async () => {
  await loadStored();
  return import('./cells');
};

let opened: ReturnType<typeof collector> | undefined;
globalThis.collector = () => (opened ??= openCollector());

async function openCollector() {
  const { ownData } = await platform<typeof import('@platform/ownership')>('ownership');
  await ownData((takeOver) => takeOver());
  await loadStored();
  return import('./collector');
}

globalThis.backend = async () => {
  await (await platform<typeof import('@platform/keyValue')>('keyValue')).loadKeyValues();
  return import('./backend');
};
