// Writes the tables of species facts anew, when a generation of new species has come. The packages that know them are
// large and wanted for nothing else, so they are fetched for this alone:
//   npm install --no-save --ignore-scripts pokemon-showdown@0.11.11 pokemon@3.3.1 && node scripts/species.mjs
import { createRequire } from 'node:module';
import { readFile, writeFile } from 'node:fs/promises';

const require = createRequire(import.meta.url);
const { Dex } = /** @type {typeof import('pokemon-showdown')} */ (require('pokemon-showdown'));
const namesIn = (/** @type {string} */ language) =>
  /** @type {string[]} */ (require(`pokemon/data/${language}.json`));
const english = namesIn('en');
const japanese = namesIn('ja');

// In the table, each species is followed by its regional forms, in the order of these letters.
const REGIONS = [
  { letter: 'a', forme: 'Alola', word: 'Alolan', japanese: 'アローラ' },
  { letter: 'g', forme: 'Galar', word: 'Galarian', japanese: 'ガラル' },
  { letter: 'h', forme: 'Hisui', word: 'Hisuian', japanese: 'ヒスイ' },
  { letter: 'p', forme: 'Paldea', word: 'Paldean', japanese: 'パルデア' },
];
// Forms that breed differently are only costumes. Where a region has several forms of one species, only the first is
// used.
const formOf = (/** @type {import('pokemon-showdown').Species} */ species, /** @type {string} */ forme) =>
  Dex.species
    .all()
    .find(
      (form) =>
        form.baseSpecies === species.name &&
        form.forme.split('-')[0] === forme &&
        form.eggGroups.join() === species.eggGroups.join(),
    );

const isBaby = (/** @type {import('pokemon-showdown').Species} */ species) =>
  species.canHatch && species.eggGroups.includes('Undiscovered');

/** The package knows no evolution that happens in another game. @type {Record<string, string>} */
const EVOLVES_ELSEWHERE = { Melmetal: 'Meltan' };

const table = new URL('../formats/species.tsv', import.meta.url);
// No package contains the categories. They were entered by hand and are copied from the existing table.
const categories = new Map(
  (await readFile(table, 'utf8')).split('\n').map((line) => {
    const columns = line.split('\t');
    return [columns[0], columns[10] ?? ''];
  }),
);

/** @type {unknown[][]} */
const rows = [];
for (let number = 1; number <= english.length; number++) {
  const species = Dex.species.all().find((each) => each.num === number && each.name === each.baseSpecies);
  if (!species) throw new Error(`No facts about species ${number}`);
  const former = species.prevo || EVOLVES_ELSEWHERE[species.name];
  const parent = former ? String(Dex.species.get(former).num) : '';
  const kind = species.tags.includes('Mythical')
    ? 'mythical'
    : species.tags.some((tag) => tag.endsWith('Legendary'))
      ? 'legendary'
      : isBaby(species)
        ? 'baby'
        : '';
  const common = [species.gen, kind, species.color.toLowerCase()];
  rows.push([
    number,
    english[number - 1],
    japanese[number - 1],
    species.types.join('/'),
    species.heightm,
    species.weightkg,
    ...common,
    parent,
  ]);
  for (const region of REGIONS) {
    const form = formOf(species, region.forme);
    if (!form) continue;
    const from = form.prevo ? Dex.species.get(form.prevo) : undefined;
    rows.push([
      `${number}${region.letter}`,
      `${region.word} ${english[number - 1]}`,
      `${region.japanese}の${japanese[number - 1]}`,
      form.types.join('/'),
      form.heightm,
      form.weightkg,
      ...common,
      from?.forme === region.forme ? `${from.num}${region.letter}` : '',
    ]);
  }
}

const head = [
  'id',
  'name',
  'japanese',
  'types',
  'metres',
  'kilograms',
  'generation',
  'kind',
  'colour',
  'evolves from',
  'category',
];
const whole = rows.map((row) => [...row, categories.get(String(row[0])) ?? '']);
const text = [head, ...whole].map((row) => row.join('\t')).join('\n');
await writeFile(table, `${text}\n`);
await writeFile(
  new URL('../server/catalog/cards/content/species.zh.txt', import.meta.url),
  `${namesIn('zh-hans').join('\n')}\n`,
);
