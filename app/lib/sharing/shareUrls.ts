/** The addresses of what users show each other. They open in the app, and otherwise on the product's own pages. */
import { SITE } from '@app/config/product';

/** The key opens what isn't public. */
const addressOf = (path: string, key: string | null | undefined): string =>
  SITE + path + (key ? `?k=${encodeURIComponent(key)}` : '');

const userPath = (username: string): string => `/u/${encodeURIComponent(username)}`;

type Id = string | number;

export const profileUrl = (username: string, key?: string | null): string =>
  addressOf(userPath(username), key);

export const listUrl = (username: string, listId: Id, key?: string | null): string =>
  addressOf(`${userPath(username)}/l/${Number(listId)}`, key);

export const watchlistUrl = (username: string, watchlistId: Id, key?: string | null): string =>
  addressOf(`${userPath(username)}/w/${Number(watchlistId)}`, key);
