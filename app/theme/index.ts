import './page';

export { tokens, themeFor, type AppTokens } from './tokens';
export {
  PaperThemeDefault,
  PaperThemeDark,
  CombinedDefaultTheme,
  CombinedDarkTheme,
  type Theme,
} from './themes';
export {
  useIsDark,
  useAppTokens,
  useBlendColors,
  blendHeaderOptions,
  ForceDark,
  ForceDarkContext,
} from './scheme';
export { space, layout } from './space';
export { SECTION_TITLE } from './SECTION_TITLE';
export { withAlpha } from './withAlpha';
