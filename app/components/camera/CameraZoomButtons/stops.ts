/** An ultra-wide lens begins at half a time or so; what is hardly wider than usual is no stop of its own. */
const WIDE_STOP_MAX = 0.8;
/** Within this distance the zoom counts as being at a stop. */
export const ZOOM_STOP_TOLERANCE = 0.05;

/** The largest zoom of a camera that doesn't tell its own. */
const USUAL_MAX = 5;

export function zoomStops(maxZoom: number | undefined, wideZoom: number | undefined): number[] {
  const max = maxZoom || USUAL_MAX;
  const isWide = wideZoom !== undefined && wideZoom > 0 && wideZoom <= WIDE_STOP_MAX;
  return [...(isWide ? [wideZoom] : []), 1, ...(max >= 2 ? [2] : []), ...(max >= 4 && !isWide ? [4] : [])];
}

interface ZoomReadout {
  /** The stop that is lit: the highest that the picture has reached. */
  readonly stop: number;
  /** Shown in its place while the picture is between two stops; rounded as it is read. */
  readonly live: number | null;
}

export function zoomReadout(zoom: number, stops: readonly number[]): ZoomReadout {
  const reached = stops.findLastIndex((stop) => zoom >= stop - ZOOM_STOP_TOLERANCE);
  const stop = Math.max(0, reached);
  const isOnStop = Math.abs(zoom - stops[stop]!) <= ZOOM_STOP_TOLERANCE;
  return { stop, live: isOnStop ? null : Math.round(zoom * 10) / 10 };
}
