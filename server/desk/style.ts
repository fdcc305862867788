/**
 * Holds the style sheet of the desk as one plain string; `String.raw` would keep backslashes in it
 * as CSS needs them. Colours are variables on `:root`, each a `light-dark()` pair that follows the
 * system's setting through `color-scheme`, so rules below need no second version for dark mode.
 * Selectors rely on the markup of the pages: `aria-current` marks the chosen link in the
 * navigation and the filters, and a report's kind is its class, which is how `.reports .error`
 * finds its name to colour. `pre-wrap` keeps the line breaks of a report's details, which scroll
 * beyond 16rem.
 */
const css = String.raw;

/** One calm look for every page of the desk, in the colours of the drawn phone's page. */
export const style = css`
  :root {
    color-scheme: light dark;
    --ground: light-dark(#f3f5f4, #151817);
    --sheet: light-dark(#ffffff, #1f2423);
    --ink: light-dark(#202124, #eceeed);
    --soft: light-dark(#5c6462, #a3acaa);
    --line: light-dark(#e1e6e4, #303736);
    --edge: light-dark(#84908d, #74807d);
    --accent: light-dark(#00796b, #4db6ac);
    --accent-ink: light-dark(#ffffff, #00332e);
    --alarm: light-dark(#b3322b, #ff9a90);
  }

  * {
    box-sizing: border-box;
  }

  body {
    max-width: 46rem;
    margin: 0 auto;
    padding: 1rem 1rem 4rem;
    background: var(--ground);
    color: var(--ink);
    font:
      1rem/1.5 system-ui,
      sans-serif;
    overflow-wrap: anywhere;
  }

  nav {
    display: flex;
    flex-wrap: wrap;
    margin: 0 -0.5rem 2rem;
  }

  nav a,
  .filters a {
    padding: 0.4rem 0.5rem;
    border-radius: 99rem;
    color: var(--soft);
    text-decoration: none;
  }

  nav a:hover,
  .filters a:hover {
    color: var(--ink);
  }

  nav a[aria-current],
  .filters a[aria-current] {
    background: var(--sheet);
    color: var(--ink);
  }

  a {
    color: var(--accent);
  }

  h1 {
    margin: 0 0 0.5rem;
    font-size: 1.75rem;
    line-height: 1.2;
  }

  h2 {
    margin: 2rem 0 0.75rem;
    font-size: 1.125rem;
  }

  p {
    margin: 0 0 1rem;
  }

  ul,
  ol {
    margin: 0 0 1rem;
    padding: 0;
    list-style: none;
  }

  article,
  .places a,
  .cards li,
  .reports li {
    margin-bottom: 0.75rem;
    padding: 1rem 1.25rem;
    border: 1px solid var(--line);
    border-radius: 0.75rem;
    background: var(--sheet);
  }

  .empty,
  article header p,
  .reports span,
  .places span,
  .cards p {
    color: var(--soft);
  }

  .places a {
    display: block;
    color: inherit;
    text-decoration: none;
  }

  .places a:hover {
    border-color: var(--accent);
  }

  .places span {
    display: block;
  }

  article h2 {
    margin: 0;
  }

  .code {
    margin: 0 0 0.5rem;
    font:
      600 2.25rem/1.3 ui-monospace,
      monospace;
    letter-spacing: 0.15em;
    /* Selects the whole code with one click. */
    user-select: all;
  }

  pre {
    margin: 0;
    white-space: pre-wrap;
    font: inherit;
  }

  .reports p {
    margin: 0;
  }

  .reports pre {
    max-height: 16rem;
    margin-top: 0.5rem;
    overflow: auto;
    font:
      0.8125rem/1.5 ui-monospace,
      monospace;
  }

  .reports .error strong {
    color: var(--alarm);
  }

  [role='alert'] {
    color: var(--alarm);
    font-weight: 600;
  }

  .fields {
    display: flex;
    flex-wrap: wrap;
    align-items: end;
    gap: 1rem;
    margin: 1rem 0;
  }

  label {
    display: grid;
    grid-template-columns: minmax(0, 1fr);
    flex: 1 1 12rem;
    min-width: 0;
    gap: 0.25rem;
    color: var(--soft);
    font-size: 0.875rem;
  }

  .wide {
    flex-basis: 100%;
  }

  input,
  select,
  button {
    min-height: 2.75rem;
    padding: 0.5rem 0.75rem;
    border: 1px solid var(--edge);
    border-radius: 0.5rem;
    background: var(--sheet);
    color: var(--ink);
    font: inherit;
    font-size: 1rem;
  }

  button {
    padding-inline: 1.25rem;
    border-color: transparent;
    background: var(--accent);
    color: var(--accent-ink);
    font-weight: 600;
    cursor: pointer;
  }

  :focus-visible {
    outline: 3px solid var(--accent);
    outline-offset: 2px;
  }

  .cards li {
    display: flex;
    align-items: start;
    gap: 1.25rem;
  }

  .cards img {
    width: 6rem;
    border-radius: 0.4rem;
  }

  .cards .fields {
    flex: 1;
    min-width: 0;
    margin: 0;
  }

  .cards .fields p {
    flex-basis: 100%;
    margin: 0;
  }
`;
