import type { MouseEvent } from 'react';

/**
 * For what stands beside a field and is pressed while somebody types there. A press would take the focus away, and with
 * it the keyboard and everything that shows only while the field has it: the tap would fall through.
 */
export const keepsFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() };
