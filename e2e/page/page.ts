// Hands the platform's abilities to the journeys: `await platform('sqlite')` inside a page.
const abilities = import.meta.glob('../../platform/*/index.ts');

declare global {
  /** The ability of that folder; name its type, as in `platform<typeof import('@platform/sqlite')>('sqlite')`. */
  var platform: <Ability>(name: string) => Promise<Ability>;
}

globalThis.platform = async <Ability>(name: string) => {
  const load = abilities[`../../platform/${name}/index.ts`];
  if (!load) throw new Error(`no ability called ${name}`);
  return (await load()) as Ability;
};
