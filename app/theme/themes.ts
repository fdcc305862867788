/** The tokens of a scheme together with what only a whole theme has: its page colour and its faces. */
import { tokens, type AppTokens } from './tokens';

const face = (fontWeight: number) => ({ fontFamily: 'Nunito', fontWeight });

const fonts = {
  regular: face(400),
  medium: face(700),
  light: face(400),
  thin: face(300),
  default: face(700),
};

/** Colours that a scheme's tokens may leave open. */
interface BaseColors {
  background: string;
  card: string;
  error: string;
  onSurface: string;
  notification: string;
}

export interface Theme {
  dark: boolean;
  colors: Readonly<AppTokens & BaseColors>;
  fonts: typeof fonts;
}

const LIGHT_BASE: BaseColors = {
  background: '#FAFAFA',
  card: '#FFFFFF',
  error: '#B00020',
  onSurface: '#000000',
  notification: '#E53935',
};

const DARK_BASE: BaseColors = {
  background: '#303030',
  card: '#222222',
  error: '#CF6679',
  onSurface: '#FFFFFF',
  notification: '#EF5350',
};

const theme = (dark: boolean, base: BaseColors, scheme: AppTokens): Theme => ({
  dark,
  colors: { ...base, ...scheme } as Theme['colors'],
  fonts,
});

export const PaperThemeDefault = theme(false, LIGHT_BASE, tokens.light);
export const PaperThemeDark = theme(true, DARK_BASE, tokens.dark);

/** The navigation's themes, which share their colours with the kit. */
export const CombinedDefaultTheme = PaperThemeDefault;
export const CombinedDarkTheme = PaperThemeDark;
