/** The app's colours, by what they are for. Styles name them as custom properties: `var(--primary-text)`. */
export interface AppTokens {
  /** Brand colour: selected and active states, tints, selected borders, icons, chart lines; the kit's primary colour. */
  primary: string;
  /** The kit's accent colour (equal to primary). */
  accent: string;
  /** Text and icons on primary and primaryFill. */
  onPrimary: string;
  /** Brand-coloured text and icons (links, active labels, text and outlined buttons). */
  primaryText: string;
  /** Background of filled buttons, chips and badges. */
  primaryFill: string;
  /** Tinted background of brand-coloured banners, chips and highlighted rows. */
  primarySurface: string;
  /** Unfilled track of progress bars. */
  progressTrack: string;
  /** Success icons. */
  success: string;
  /** Text in the success colour. */
  successText: string;
  /** Warning accent. */
  warning: string;
  /** Background of warning banners. */
  warningSurface: string;
  /** Text, icons and edges on warning banners. */
  warningText: string;
  /** Amber fill of highlight banners and badges. */
  promo: string;
  /** Text and icons on promo. */
  onPromo: string;
  /** Destructive and error icons and outlines. */
  destructive: string;
  /** Destructive and error text, on any ground that the app has. */
  destructiveText: string;
  /** Fill of destructive filled buttons. */
  destructiveHeavy: string;
  /** Background of a rising-value pill. */
  gainSurface: string;
  /** Text and icons on gainSurface; rising figures and lines. */
  onGainSurface: string;
  /** Background of a falling-value pill. */
  lossSurface: string;
  /** Text and icons on lossSurface; falling figures and lines. */
  onLossSurface: string;
  /** Main text and icons. */
  text: string;
  /** Secondary text and icons. */
  subtleText: string;
  /** Placeholder text, empty-state icons. */
  placeholder: string;
  /** Outlines and hairlines, neutral fills, ripple colour. */
  border: string;
  /** Dividing lines. */
  divider: string;
  /** Shadow colour. */
  shadow: string;
  /** Cards, sheets, dialogs, headers. */
  surface: string;
  /** Menus and raised panels. */
  surfaceElevated: string;
  /** Alternate panels: search fields, image boxes. */
  surfaceAlt: string;
  /** Loading placeholders. */
  skeleton: string;
  /** Page background; the light scheme takes its own from the themes. */
  background?: string;
  /** The navigation library's card colour; the light scheme takes its own from the themes. */
  card?: string;
  /** A chart's series take these in turn. */
  chartPalette: readonly string[];
}

const light: Readonly<AppTokens> = {
  primary: '#009688',
  accent: '#009688',
  onPrimary: '#FFFFFF',
  primaryText: '#00796B',
  primaryFill: '#00796B',
  primarySurface: '#E0F2F1',
  progressTrack: '#E0F2F1',
  success: '#00C853',
  successText: '#2E7D32',
  warning: '#F4A800',
  warningSurface: '#FFF3D6',
  warningText: '#A15C00',
  promo: '#F4A800',
  onPromo: '#3D2A00',
  destructive: '#E53935',
  destructiveText: '#B71C1C',
  destructiveHeavy: '#B71C1C',
  gainSurface: '#DCFCE7',
  onGainSurface: '#166534',
  lossSurface: '#FEE2E2',
  onLossSurface: '#991B1B',
  text: '#202124',
  subtleText: '#666666',
  placeholder: '#888888',
  border: '#E0E0E0',
  divider: '#E8E8E8',
  shadow: '#000000',
  surface: '#FFFFFF',
  surfaceElevated: '#F2F2F2',
  surfaceAlt: '#F2F2F2',
  skeleton: '#DCDCDC',
  chartPalette: ['#00796B', '#C77700', '#5C6BC0', '#D32F2F', '#8E24AA', '#2E7D32', '#6D4C41', '#546E7A'],
};

const dark: Readonly<AppTokens> = {
  primary: '#4DB6AC',
  accent: '#4DB6AC',
  onPrimary: '#00332E',
  primaryText: '#4DB6AC',
  primaryFill: '#4DB6AC',
  primarySurface: '#1A2A2A',
  progressTrack: '#2E4A47',
  success: '#69F0AE',
  successText: '#69F0AE',
  warning: '#FFD54F',
  warningSurface: '#3A3016',
  warningText: '#FFD54F',
  promo: '#FFD54F',
  onPromo: '#3D2A00',
  destructive: '#EF5350',
  destructiveText: '#FF8A80',
  destructiveHeavy: '#C62828',
  gainSurface: '#14532D',
  onGainSurface: '#BBF7D0',
  lossSurface: '#7F1D1D',
  onLossSurface: '#FECACA',
  text: '#FFFFFF',
  subtleText: '#AAAAAA',
  placeholder: '#888888',
  border: '#3C4042',
  divider: '#494949',
  shadow: '#000000',
  surface: '#222222',
  surfaceElevated: '#383838',
  surfaceAlt: '#303030',
  skeleton: '#4A4A4A',
  background: '#303030',
  card: '#222222',
  chartPalette: ['#4DB6AC', '#FFD54F', '#9FA8DA', '#EF9A9A', '#CE93D8', '#A5D6A7', '#BCAAA4', '#B0BEC5'],
};

export const tokens = { light, dark };

export const themeFor = (isDark?: unknown): Readonly<AppTokens> => (isDark ? dark : light);
