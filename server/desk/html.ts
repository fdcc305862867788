/** Markup that can be put into a page as it is. Everything else is escaped, which prevents injection. */
export class Html {
  constructor(readonly text: string) {}
}

type Part = Html | string | number | null | undefined | false | Part[];

export const html = (texts: TemplateStringsArray, ...parts: Part[]) =>
  new Html(texts.reduce((page, text, index) => page + write(parts[index - 1]) + text));

const ESCAPES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

function write(part: Part): string {
  if (part instanceof Html) return part.text;
  if (Array.isArray(part)) return part.map(write).join('');
  if (part === null || part === undefined || part === false) return '';
  return String(part).replace(/[&<>"']/g, (sign) => ESCAPES[sign]!);
}
