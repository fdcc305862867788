/** The pages that people share with each other, and the screens that open for them. */
import { addressAtOrigin } from '@platform/origin';
import { SITE } from '@app/config/product';
import { insideTab, type RouteName } from './routes';
import type { TabRoute } from './TAB_ICONS';

interface SharedPage {
  path: RegExp;
  tab: TabRoute;
  route: RouteName;
}

// Anything else in the place of an id is no link of ours.
const id = (name: string) => `(?<${name}>[1-9][0-9]{0,15})`;
// Any text passes here: the screen itself says that there is no such card, set or person.
const name = (of: string) => `(?<${of}>[^/]{1,100})`;
const USER = `u/${name('username')}`;

export const linkingConfig: readonly SharedPage[] = [
  { path: new RegExp(`^card/${name('cardId')}$`), tab: 'SetsTab', route: 'Card' },
  { path: new RegExp(`^set/${name('setId')}$`), tab: 'SetsTab', route: 'Set' },
  { path: new RegExp(`^${USER}$`), tab: 'FriendsTab', route: 'Profile' },
  { path: new RegExp(`^${USER}/l/${id('listId')}$`), tab: 'FriendsTab', route: 'PublicList' },
  { path: new RegExp(`^${USER}/w/${id('watchlistId')}$`), tab: 'FriendsTab', route: 'PublicWatchlist' },
];

/** Parameters that the screens want as numbers; all others stay texts. */
const NUMERIC = new Set(['listId', 'watchlistId']);

/** Parameters that a link's query may not set: they would open another card or person than the path names. */
const RESERVED = new Set(['itemId', 'userId']);

/** The path below the product's own host; undefined for every other address. */
export function pathOfLink(address: string): string | undefined {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  const isOurs = url && (url.origin === new URL(SITE).origin || url.origin === addressAtOrigin(''));
  return isOurs ? url.pathname.split('/').filter(Boolean).join('/') : undefined;
}

/** The screen inside the tabs that a link opens, or undefined when there is no such page. */
export function targetOfLink(address: string): ReturnType<typeof insideTab> | undefined {
  const path = pathOfLink(address);
  for (const { path: pattern, tab, route } of path === undefined ? [] : linkingConfig) {
    const found = pattern.exec(path!)?.groups;
    if (!found) continue;
    const params = Object.entries(found).map(([name, text]) => [name, read(name, text)]);
    if (params.some(([, value]) => value === undefined)) return undefined;
    const added = [...new URL(address).searchParams].filter(([name]) => !RESERVED.has(name));
    // What the query adds, such as the key of a private list, can't replace what the path says.
    return insideTab(tab, route, Object.fromEntries([...added, ...params]) as never);
  }
  return undefined;
}

function read(name: string, text: string): string | number | undefined {
  if (NUMERIC.has(name)) return Number(text);
  try {
    return decodeURIComponent(text);
  } catch {
    return undefined;
  }
}
