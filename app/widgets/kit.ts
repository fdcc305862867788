/** The building blocks of all widgets: colours, the age of the data, and the pieces of rows. */
import type { BoxPart, DrawingPart, TextPart } from '@platform/widgetHost';
import type { Direction, WidgetChange } from '@formats/widgetData';
import { lineFor, METRICS, type Size } from './fitting/metrics';
import { wt } from './texts';

/** A colour for the light scheme and one for the dark scheme. */
type Colors = readonly [light: string, dark: string];

export const SURFACE: Colors = ['#FFFFFF', '#222222'];
export const TEXT: Colors = ['#202124', '#FFFFFF'];
export const SUBTLE: Colors = ['#666666', '#AAAAAA'];
export const DIVIDER: Colors = ['#E8E8E8', '#494949'];
export const ACCENT: Colors = ['#00796B', '#4DB6AC'];
export const GAIN: Colors = ['#166534', '#BBF7D0'];
export const LOSS: Colors = ['#991B1B', '#FECACA'];
export const THUMB_BORDER_DARK = 'rgba(255, 255, 255, 0.12)';

export const pick = ([light, dark]: Colors, isDark: boolean): string => (isDark ? dark : light);

export const directionColor = (direction: Direction | undefined, isDark: boolean): string =>
  pick(direction === undefined || direction === 'flat' ? SUBTLE : direction === 'down' ? LOSS : GAIN, isDark);

/** "▲ $3.20 (4.1%)", and the period where there is room for it. */
export function changeText({ direction, absText, pctText }: WidgetChange, withPeriod: boolean): string {
  const arrow = { up: '▲ ', down: '▼ ', flat: '' }[direction];
  return `${arrow}${absText} (${pctText})${withPeriod ? ` · ${wt('period7d')}` : ''}`;
}

/** Widgets show the age of data that is older than this. */
const STALE_AFTER_MS = 2 * 60 * 60 * 1000;
const MINUTE_MS = 60_000;

type AgeKey = 'ageNow' | 'ageMinutes' | 'ageHours' | 'ageDays';

export function ageParts(asOf: string, nowMs: number): { key: AgeKey; value: number } | null {
  const time = Date.parse(asOf);
  if (Number.isNaN(time)) return null;
  const minutes = Math.floor(Math.max(0, nowMs - time) / MINUTE_MS);
  if (minutes < 1) return { key: 'ageNow', value: 0 };
  if (minutes < 60) return { key: 'ageMinutes', value: minutes };
  const hours = Math.floor(minutes / 60);
  return hours < 48 ? { key: 'ageHours', value: hours } : { key: 'ageDays', value: Math.floor(hours / 24) };
}

/** A time that can't be read counts as old. */
export const isOld = (asOf: string, nowMs: number): boolean => !(nowMs - Date.parse(asOf) <= STALE_AFTER_MS);

export function updatedCaption(asOf: string, nowMs: number): string | null {
  const age = ageParts(asOf, nowMs);
  return age && wt('updated', { age: wt(age.key, { value: age.value }) });
}

/** The properties that every view takes beside its data. */
export interface Look {
  dark: boolean;
  width: number;
  height: number;
  fontScale?: number;
  /** The data comes from the cache, since the latest request failed. */
  stale: boolean;
  nowMs: number;
}

/** The age of the data, where it is worth a mention. */
export const captionOf = (asOf: string, { stale, nowMs }: Look): string | null =>
  stale || isOld(asOf, nowMs) ? updatedCaption(asOf, nowMs) : null;

type Missing = false | null | undefined;
type BoxProperties = Partial<Omit<BoxPart, 'type' | 'direction' | 'children'>>;

const box =
  (direction: BoxPart['direction']) =>
  (properties: BoxProperties, ...children: (DrawingPart | Missing)[]): BoxPart => ({
    type: 'box',
    direction,
    ...properties,
    children: children.filter((child) => Boolean(child)) as DrawingPart[],
  });
export const row = box('row');
export const column = box('column');

/** An empty part that takes the free room between its neighbours. */
export const spacer = (): BoxPart => column({ grows: true });

export interface TextSpec {
  text: string;
  size: number;
  bold: boolean;
  color: string;
  width?: number;
}

export const text = (
  spec: TextSpec,
  properties?: Partial<Omit<TextPart, 'type' | Exclude<keyof TextSpec, 'width'>>>,
): TextPart => ({ type: 'text', ...spec, ...properties });

/** The name of the list that a widget shows. The app's own words for all of them grow smaller before they are cut. */
export const nameText = (
  name: string | null | undefined,
  all: string,
  size: number,
  { dark, fontScale }: Pick<Look, 'dark' | 'fontScale'>,
): TextPart =>
  text(
    { text: name ?? all, size, bold: true, color: pick(ACCENT, dark) },
    name ? undefined : { height: lineFor(size, fontScale), shrinks: 'up' },
  );

export const caption = (words: string, isDark: boolean): TextPart =>
  text({ text: words, size: 10, bold: false, color: pick(SUBTLE, isDark) }, { margin: { top: 2 } });

/** The outermost box of a widget. */
export const frame = (
  direction: BoxPart['direction'],
  isDark: boolean,
  pad: number,
  properties: BoxProperties,
  ...children: (DrawingPart | Missing)[]
): BoxPart =>
  box(direction)(
    {
      width: 'fill',
      height: 'fill',
      background: pick(SURFACE, isDark),
      radius: METRICS.radius,
      padding: { horizontal: pad, vertical: pad },
      ...properties,
    },
    ...children,
  );

export const LogoRow = (
  { align = 'center', marginBottom }: { align?: BoxPart['align']; marginBottom?: number },
  ...children: DrawingPart[]
): BoxPart =>
  row(
    { width: 'fill', align, ...(marginBottom !== undefined && { margin: { bottom: marginBottom } }) },
    column({ grows: true }, ...children),
    {
      type: 'image',
      source: '/icon.svg',
      width: METRICS.logo,
      height: METRICS.logo,
      radius: 4,
      margin: { left: METRICS.logoGap },
    },
  );

/** A row whose first part shrinks when there is too little room. */
export const ShrinkRow = (first: DrawingPart, ...rest: DrawingPart[]): BoxPart =>
  row({ width: 'fill', align: 'center' }, column({ grows: true }, first), ...rest);

export const TaggedText = (main: TextSpec, tag: TextSpec): BoxPart =>
  ShrinkRow(text(main), text({ ...tag, text: `· ${tag.text}` }, { margin: { left: 4 } }));

export const SplitLine = (left: TextSpec, right?: TextSpec, leftTag?: TextSpec): BoxPart =>
  row(
    { width: 'fill', align: 'center' },
    column({ grows: true }, leftTag ? TaggedText(left, leftTag) : text(left)),
    right && text(right, { margin: { left: 8 } }),
  );

export const thumbRadius = (width: number): number => Math.max(3, Math.round(width / 20));

/** A card's picture, or the place that it would take. */
export const Thumb = (
  uri: string | null | undefined,
  size: Size,
  isDark: boolean,
  margin?: BoxPart['margin'],
): DrawingPart => {
  const place = { ...size, radius: thumbRadius(size.width), ...(margin && { margin }) };
  return uri
    ? { type: 'image', source: uri, ...place }
    : column({ ...place, background: pick(DIVIDER, isDark) });
};
