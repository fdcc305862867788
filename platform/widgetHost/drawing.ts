/**
 * The parts of a widget's drawing: plain data, since the home screen shows it while no page of the app is there.
 * Lengths are pixels of the phone; font sizes grow with the text size that the user has set.
 */

/** The action for a tap on a part of a drawing. The innermost part with an action has the tap. */
export type ClickAction =
  { action: 'OPEN_URI'; uri: string } | { action: 'OPEN_WIDGET_CONFIG'; widgetId: number };

interface Placed {
  /** "fill" takes the parent's; without a length the content has its own. */
  width?: number | 'fill';
  height?: number | 'fill';
  /** Takes the room that its neighbours leave along the parent's direction, and shrinks first. */
  grows?: boolean;
  margin?: { top?: number; right?: number; bottom?: number; left?: number };
}

export interface BoxPart extends Placed {
  type: 'box';
  direction: 'row' | 'column';
  children: DrawingPart[];
  /** Alignment across the direction; "start" by default. */
  align?: 'start' | 'center' | 'end';
  /** Alignment along the direction; "start" by default. */
  justify?: 'start' | 'center' | 'end';
  padding?: { horizontal: number; vertical: number };
  background?: string;
  radius?: number;
  border?: { width: number; color: string };
  click?: ClickAction;
}

export interface TextPart extends Placed {
  type: 'text';
  text: string;
  size: number;
  bold: boolean;
  color: string;
  /** After this many lines the text is cut with an ellipsis; 1 by default. */
  lines?: number;
  align?: 'start' | 'center' | 'end';
  /** Grows smaller until it stands whole in its box: at the top of it, or at the bottom. */
  shrinks?: 'up' | 'down';
}

interface ImagePart extends Placed {
  type: 'image';
  /** The address of a file of the app, or a picture as a data URI. */
  source: string;
  width: number;
  height: number;
  radius?: number;
}

export interface SvgPart extends Placed {
  type: 'svg';
  svg: string;
  width: number;
  height: number;
}

/** Its children lie on top of each other, the last one uppermost. */
interface OverlapPart extends Placed {
  type: 'overlap';
  width: number;
  height: number;
  children: DrawingPart[];
}

export type DrawingPart = BoxPart | TextPart | ImagePart | SvgPart | OverlapPart;

/** One look, or one for each colour scheme of the phone. */
export type Drawing = DrawingPart | { light: DrawingPart; dark: DrawingPart };
