/** Every text that the code asks for must be there in English, with a value for each of its placeholders. */
import ts from 'typescript';
import { expect, test } from 'vitest';
import { hasBrokenTags, placeholdersOf, textsOf } from './testing/rules';

const catalogues = import.meta.glob<Record<string, unknown>>('../../locales/en/*.json', {
  import: 'default',
  eager: true,
});
const sources = import.meta.glob<string>(['../../**/*.{ts,tsx}', '!../../**/*.test.*'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

const texts = textsOf(
  Object.fromEntries(
    Object.entries(catalogues).map(([file, tree]) => [/(\w+)\.json$/.exec(file)![1]!, tree]),
  ),
);

/** Filled in by the lookup itself. */
const ALWAYS_KNOWN = ['webHost', 'supportEmail'];
const valuesOf = (text: string) => placeholdersOf(text).filter((name) => !ALWAYS_KNOWN.includes(name));

test('English texts are well formed', () => {
  const wrong = [...texts].flatMap(([key, text]) => {
    const found = [];
    if (text === '') found.push(`${key} is no text`);
    if (/[{}]/.test(text.replace(/\{\{\w+\}\}/g, ''))) found.push(`${key}: a broken placeholder`);
    const [, base, form] = /^(.*)_(zero|one|two|few|many|other)$/.exec(key) ?? [];
    if (form === 'other' && !texts.has(`${base}_one`)) found.push(`${base} lacks its singular`);
    if (form === 'one') {
      const plural = texts.get(`${base}_other`);
      if (plural === undefined) found.push(`${base} lacks its plural`);
      else if (valuesOf(text).some((name) => !valuesOf(plural).includes(name)))
        found.push(`${base}: a placeholder in the singular alone`);
    } else if (form && form !== 'other') found.push(`${key}: English has no such form`);
    if (hasBrokenTags(text)) found.push(`${key}: broken tags`);
    return found;
  });
  expect(wrong).toEqual([]);
});

const SECTIONS = Object.keys(catalogues['../../locales/en/common.json']!).join('|');
/** A text that ends with a dot is no key of a text, but a prefix of stored values, say. */
const KEY = new RegExp(`^(?:(?:common|screens|toasts):|(?:${SECTIONS})\\.)[\\w.*]*[\\w*]$`);
const withNamespace = (key: string) => (key.includes(':') ? key : `common:${key}`);

/** Some components are handed the section that holds their texts. */
const isSection = (key: string) => [...texts.keys()].some((path) => path.startsWith(`${key}.`));

/** A literal's text, with * for each part that only the running app knows. */
function literal(node: ts.Node): string | undefined {
  if (ts.isStringLiteralLike(node)) return node.text;
  if (!ts.isTemplateExpression(node)) return undefined;
  return node.head.text + node.templateSpans.map((span) => `*${span.literal.text}`).join('');
}

/** The texts that a key can stand for. Singular and plural are told apart by a count. */
function textsFor(key: string): { plain: string[]; counted: string[] } {
  const pattern = key.replaceAll('.', '\\.').replaceAll('*', '[\\w.]+');
  const matching = (ending: string) => {
    const whole = new RegExp(`^${pattern}${ending}$`);
    return [...texts].filter(([path]) => whole.test(path)).map(([, text]) => text);
  };
  return { plain: matching(''), counted: matching('_(?:one|other)') };
}

/** The names of the values that a call passes; undefined where they can't be seen. */
function namesOf(options: ts.Expression | undefined): string[] | undefined {
  if (!options || ts.isStringLiteralLike(options)) return [];
  if (!ts.isObjectLiteralExpression(options) || options.properties.some(ts.isSpreadAssignment))
    return undefined;
  return options.properties.map((property) => property.name!.getText());
}

/** The call of `t` that asks for this key. */
function lookupOf(key: ts.Node): ts.CallExpression | undefined {
  const call = key.parent;
  const asks = call && ts.isCallExpression(call) && call.arguments[0] === key;
  return asks && /(^|\.)t$/.test(call.expression.getText()) ? call : undefined;
}

function faultOf(key: string, call: ts.CallExpression | undefined): string | undefined {
  if (!call && isSection(key)) return undefined;
  const { plain, counted } = textsFor(key);
  if (plain.length + counted.length === 0) return 'has no English text';
  const names = call && namesOf(call.arguments[1]);
  if (!names || names.includes('skipInterpolation')) return undefined;
  const meant = names.includes('count') && counted.length > 0 ? counted : plain;
  if (meant.length === 0) return 'needs a count';
  // A key that is put together stands for several texts, and wants at least what they have in common.
  const wanted = meant.map(valuesOf).reduce((all, some) => all.filter((name) => some.includes(name)));
  const missing = wanted.filter((name) => !names.includes(name));
  return missing.length > 0 ? `needs ${missing.join(', ')}` : undefined;
}

/** Where a value is kept on the device, which may read like the key of a text. */
const isStorageKey = ({ parent }: ts.Node) =>
  parent && ts.isVariableDeclaration(parent) && parent.name.getText().endsWith('_KEY');

function faultsIn(file: string, source: string): string[] {
  const found: string[] = [];
  const visit = (node: ts.Node): void => {
    const text = literal(node);
    const call = lookupOf(node);
    if (text !== undefined && (call || KEY.test(text)) && !text.startsWith('*') && !isStorageKey(node)) {
      const key = withNamespace(text);
      const fault = faultOf(key, call);
      if (fault) found.push(`${file.replace('../../', '')}: ${key} ${fault}`);
    }
    ts.forEachChild(node, visit);
  };
  visit(ts.createSourceFile(file, source, ts.ScriptTarget.Latest, true));
  return found;
}

test('every text that the code names is there, and gets its values', () => {
  expect(Object.entries(sources).flatMap(([file, source]) => faultsIn(file, source))).toEqual([]);
});
