import { FONT, type Context } from './canvas';

/** Replacements for characters that the cards' font lacks: another font would make pictures differ between machines. */
const SPELLED: Record<string, string> = {
  '♀': ' F',
  '♂': ' M',
  '★': ' Star',
  '☆': ' Star',
  δ: ' Delta',
  '◇': '',
};

export function printable(text: string): string {
  return text
    .replace(/[♀♂★☆δ◇]/gu, (letter) => SPELLED[letter]!)
    .replace(/[^\u0020-\u007e\u00a0-\u017f\u2013\u2014\u2018-\u201d\u2022\u2026]/gu, '')
    .replace(/ +/g, ' ')
    .trim();
}

export interface Type {
  size: number;
  weight: 600 | 800 | 900;
  align?: 'left' | 'center' | 'right';
  /** If the text is wider, it is condensed to this width. */
  width?: number;
  /** A colour around the letters, for text on a drawing. */
  edge?: string;
}

/**
 * Writes a text whose baseline is at `y`. Canvas text needs a font size of at least some pixels, so it is drawn large
 * and scaled down.
 */
export function write(context: Context, text: string, x: number, y: number, type: Type): void {
  const shown = printable(text);
  context.save();
  context.translate(x, y);
  context.scale(type.size / 100, type.size / 100);
  context.font = `${type.weight} 100px "${FONT}"`;
  context.lang = 'en';
  context.textAlign = type.align ?? 'left';
  const wide = (context.measureText(shown).width * type.size) / 100;
  if (type.width && wide > type.width) context.scale(type.width / wide, 1);
  if (type.edge) {
    context.lineJoin = 'round';
    context.lineWidth = 14;
    context.strokeStyle = type.edge;
    context.strokeText(shown, 0, 0);
  }
  context.fillText(shown, 0, 0);
  context.restore();
}

/** Writes a text on as many lines as it needs and returns where the next would stand. */
export function paragraph(
  context: Context,
  text: string,
  x: number,
  y: number,
  width: number,
  size: number,
): number {
  context.font = `600 100px "${FONT}"`;
  const fitting = Math.floor((width * text.length * 100) / (context.measureText(text).width * size));
  const lines: string[] = [''];
  for (const word of text.split(' ')) {
    const line = `${lines.at(-1)!} ${word}`.trim();
    if (line.length <= fitting) lines[lines.length - 1] = line;
    else lines.push(word);
  }
  for (const line of lines) {
    write(context, line, x, y, { size, weight: 600, width });
    y += size * 1.22;
  }
  return y;
}
