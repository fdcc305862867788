import type { Fetch } from './timedFetch';

/** Tells the backend the app's own language, since the browser's may be another one: mails are written in it. */
export function createLanguageFetch(inner: Fetch, languageOf: () => string): Fetch {
  return (target, options) => {
    const headers = new Headers(options?.headers);
    headers.set('accept-language', languageOf());
    return inner(target, { ...options, headers });
  };
}
