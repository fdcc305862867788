/** The large value with its change below it or beside it, as the portfolio and the card widget show them. */
import type { DrawingPart } from '@platform/widgetHost';
import type { WidgetChange } from '@formats/widgetData';
import type { CardLayout } from '../fitting/card';
import { changeText, column, directionColor, LogoRow, row, text } from '../kit';

type ValueLayout = Pick<
  CardLayout,
  | 'showName'
  | 'showChange'
  | 'valueFontSize'
  | 'valueBoxHeight'
  | 'changeInline'
  | 'changeOffset'
  | 'changeSuffix'
  | 'changeFontSize'
  | 'changeBoxHeight'
  | 'changeLineWidth'
>;

interface Value {
  text: string;
  color: string;
  change: WidgetChange | null;
}

/** The second part is missing when there is no change to show below the value. */
export function valueParts(
  fit: ValueLayout,
  { text: words, color, change }: Value,
  isDark: boolean,
): [value: DrawingPart, change: DrawingPart | null] {
  const value = text(
    { text: words, size: fit.valueFontSize, bold: true, color },
    // A value that shrinks moves down, to stay close to the change below it.
    { width: 'fill', height: fit.valueBoxHeight, shrinks: 'down' },
  );
  const changePart =
    change && fit.showChange
      ? text(
          {
            text: changeText(change, fit.changeSuffix),
            size: fit.changeFontSize,
            bold: true,
            color: directionColor(change.direction, isDark),
            width: fit.changeLineWidth,
          },
          {
            height: fit.changeBoxHeight,
            shrinks: 'up',
            ...(fit.changeInline && { align: 'end', margin: { left: 8, top: fit.changeOffset } }),
          },
        )
      : null;
  const line = fit.changeInline
    ? row({ width: 'fill', align: 'start' }, column({ grows: true }, value), changePart)
    : value;
  return [fit.showName ? line : LogoRow({ align: 'start' }, line), fit.changeInline ? null : changePart];
}
