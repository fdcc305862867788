/** The line under an item's name: its other name, its set and its number. */
import type { CardRowView } from './rowView';

export interface MetaParts {
  /** Cut with an ellipsis when the line is too long. */
  lead: string;
  /** Never cut. */
  number: string;
}

export function metaParts(
  card: CardRowView,
  secondary: string | null,
  hideDescription: boolean,
  sealedLabel: string,
): MetaParts {
  const number = card.number && !card.isSealed ? `#${card.number}` : '';
  const place = placeOf(card, hideDescription, sealedLabel);
  if (!secondary) return { lead: place, number };
  if (place || !number) return { lead: `${secondary} · ${place}`, number };
  return { lead: `${secondary} ·`, number };
}

function placeOf({ isSealed, number, setName }: CardRowView, hideDescription: boolean, sealedLabel: string) {
  if (isSealed) return setName && !hideDescription ? `${setName} · ${sealedLabel}` : sealedLabel;
  return hideDescription && number ? '' : (setName ?? '');
}

export function rowMeta(...line: Parameters<typeof metaParts>): string {
  const { lead, number } = metaParts(...line);
  return [lead, number].filter(Boolean).join(' ');
}
