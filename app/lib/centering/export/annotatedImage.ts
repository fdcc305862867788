/** A face's photo with its lines, under a band that tells its ratios and angles. */
import { decodePicture, drawJpeg, type Paint } from '@platform/drawing';
import { displayName } from '@app/config/appInfo';
import { AMBER, INNER_LINE, LINE_HALO, OUTER_LINE, OUTER_LINE_DARK } from '../colors';
import {
  AMBER_DASH,
  buildLinesPath,
  LINE_HALO_STROKE,
  LINE_STROKE,
  makeTransform,
  type LineGroup,
} from '../drawnLines';
import { faceLayout } from '../geometry';
import { formatAngles, formatRatios } from '../readout';
import type { CenteringFace } from '../storage';
import { outerLineToneOfPicture, storedPicture } from '../storedPictures';

const QUALITY = 0.92;
const WORDMARK = '#38C2C3';

/** Null when it was cancelled before the photo was decoded. */
export async function renderAnnotatedFace(
  face: CenteringFace,
  shouldCancel: () => boolean = () => false,
): Promise<Uint8Array<ArrayBuffer> | null> {
  const file = await storedPicture(face.imagePath);
  // The last point at which cancelling has an effect; once decoding starts, the picture is
  // finished.
  if (shouldCancel()) return null;
  const picture = await decodePicture(file);
  // The decoded picture is released even if drawing or encoding throws.
  try {
    const width = Math.max(1, Math.round(face.imageW));
    const height = Math.max(1, Math.round(face.imageH));
    const caption = captionMetrics(width);
    const jpeg = await drawJpeg(width, height + caption.band, QUALITY, (paint) => {
      drawCaption(paint, face, width, caption);
      // Moves the origin below the caption, so that the photo and its lines can both count from 0.
      paint.translate(0, caption.band);
      paint.drawImage(picture, 0, 0, width, height);
      drawLines(paint, face, outerLineToneOfPicture(picture, face) === 'dark');
    });
    return new Uint8Array(await jpeg.arrayBuffer());
  } finally {
    picture.close();
  }
}

/**
 * A width of 1000 gives size 35, pad 18 and band 124: two lines of text with a pad above, between
 * and below.
 */
function captionMetrics(width: number) {
  const size = Math.max(12, Math.round(width * 0.035));
  const pad = Math.round(size * 0.5);
  return { size, pad, band: size * 2 + pad * 3 };
}

function drawCaption(
  paint: Paint,
  face: CenteringFace,
  width: number,
  { size, pad, band }: ReturnType<typeof captionMetrics>,
) {
  paint.fillStyle = '#000000';
  paint.fillRect(0, 0, width, band);
  paint.font = `bold ${size}px sans-serif`;
  paint.fillStyle = '#ffffff';
  const texts = [formatRatios(face.lines, face.flags, faceLayout(face)), formatAngles(face.lines)];
  const baseline = (line: number) => (pad + size) * (line + 1);
  for (const [line, text] of texts.entries()) paint.fillText(text, pad, baseline(line));

  const badge = Math.round(size * 1.2);
  const gap = Math.round(size * 0.3);
  // Measured with the bold font set above, so the font has to come first.
  const name = paint.measureText(displayName).width;
  const room = width - 2 * pad - size - badge - gap - name;
  // The name goes beside the first text that leaves room for it and the badge. If both texts are
  // too long, it is left out so that nothing overlaps.
  const line = texts.findIndex((text) => paint.measureText(text).width <= room);
  if (line < 0) return;
  paint.fillStyle = WORDMARK;
  paint.fillText(displayName, width - pad - name, baseline(line));
  // The badge is centred 0.36 of the text size above the baseline, near the middle of the letters.
  drawBadge(paint, width - pad - name - gap - badge, baseline(line) - size * 0.36 - badge / 2, badge);
}

/** A card within its borders. */
function drawBadge(paint: Paint, x: number, y: number, side: number) {
  const [width, height] = [side * 0.66, side * 0.92];
  const left = x + (side - width) / 2;
  const top = y + (side - height) / 2;
  paint.beginPath();
  paint.roundRect(left, top, width, height, side * 0.12);
  paint.roundRect(
    left + side * 0.11,
    top + side * 0.11,
    width - side * 0.22,
    height - side * 0.22,
    side * 0.04,
  );
  // Both rectangles are in one path, and the even-odd rule leaves the inner one open, which makes
  // a frame.
  paint.fill('evenodd');
}

function drawLines(paint: Paint, face: CenteringFace, isDark: boolean) {
  const to = makeTransform({ fit: 1, ox: 0, oy: 0 }, face);
  // Lines grow with the photo's resolution: at 10 pixels per millimetre the scale is 2.5 and a
  // line is 5 pixels wide, half a millimetre.
  const scale = Math.max(1, face.pxPerMm * 0.25);
  const stroke = (group: LineGroup, colour: string, width: number) => {
    paint.strokeStyle = colour;
    paint.lineWidth = width * scale;
    // Square ends would lengthen each dash and eat into the gaps.
    paint.lineCap = group === 'amber' ? 'butt' : 'square';
    // The dash pattern stays set on the canvas between strokes, so solid lines need the empty one.
    paint.setLineDash(group === 'amber' ? AMBER_DASH.map((length) => length * scale) : []);
    paint.stroke(new Path2D(buildLinesPath(group, face.lines, face.flags, to)));
  };
  // The halo has to lie beneath the amber dashes, which are drawn last and so stay on top where
  // lines cross.
  stroke('amber', LINE_HALO, LINE_HALO_STROKE);
  stroke('outer', isDark ? OUTER_LINE_DARK : OUTER_LINE, LINE_STROKE);
  stroke('inner', INNER_LINE, LINE_STROKE);
  stroke('amber', AMBER, LINE_STROKE);
}
