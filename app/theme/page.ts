/**
 * The look as custom properties: colours under `[data-scheme='light']` and `[data-scheme='dark']`, on the page's root
 * element as on any part of the page, and the distances everywhere.
 */
import { addPageStyles } from '@platform/styles';
import './fonts.css';
import { layout, space } from './space';
import { PaperThemeDark, PaperThemeDefault, type Theme } from './themes';

const kebab = (name: string) => name.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`);

const declare = (values: object, write: (value: unknown) => string = String, prefix = '') =>
  Object.entries(values)
    .map(([name, value]) => `--${prefix}${kebab(name)}: ${write(value)};`)
    .join('');

/** How the phone's own dialogs look in this app: see `platform/dialog`. */
const dialogLook = (isDark: boolean) => `
  --dialog-font: Nunito, system-ui, sans-serif;
  --dialog-surface: var(${isDark ? '--surface-alt' : '--surface'});
  --dialog-raised: var(--surface-elevated);
  --dialog-border: ${isDark ? 'rgb(255 255 255 / 0.2)' : 'var(--border)'};
  --dialog-text: var(--text);
  --dialog-quiet-text: var(--subtle-text);
  --dialog-accent: var(--primary-fill);
  --dialog-on-accent: var(--on-primary);
  --dialog-accent-text: var(--primary-text);`;

function scheme({ dark, colors: { chartPalette, ...colors } }: Theme) {
  const name = dark ? 'dark' : 'light';
  return `color-scheme: ${name}; color: ${colors.text}; ${declare(colors)} ${declare({ ...chartPalette }, String, 'chart-')} ${dialogLook(dark)}`;
}

const pixels = (value: unknown) => `${value}px`;

addPageStyles(`
  :root { ${declare(space, pixels, 'space-')} ${declare(layout, pixels)} }
  :root, [data-scheme='light'] { ${scheme(PaperThemeDefault)} }
  [data-scheme='dark'] { ${scheme(PaperThemeDark)} }
`);
