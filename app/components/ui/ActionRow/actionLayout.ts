type ActionLayout = 'equal' | 'grow' | 'stack';

const ACTION_GAP = 8;

/**
 * How buttons of these natural widths stand in a row: side by side in equal widths, side by side as wide as each needs,
 * or one above the other. Translations decide, not columns that would cut them.
 */
export function chooseActionLayout(widths: readonly number[], available: number): ActionLayout {
  const room = available + 0.5 - ACTION_GAP * (widths.length - 1);
  if (Math.max(...widths) * widths.length <= room) return 'equal';
  return widths.reduce((sum, width) => sum + width, 0) <= room ? 'grow' : 'stack';
}

/** Measures the buttons of a row and lays them out before they are seen, and again when the row's width changes. */
export function layOutActions(row: HTMLElement): () => void {
  const arrange = () => {
    row.dataset.layout = 'measure';
    // Not the boxes on the screen: a dialog that opens is still drawn smaller than it is.
    const widths = Array.from(row.children, (button) => parseFloat(getComputedStyle(button).width));
    const { paddingLeft, paddingRight } = getComputedStyle(row);
    const available = row.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight);
    row.dataset.layout = chooseActionLayout(widths, available);
  };
  arrange();
  const observer = new ResizeObserver(arrange);
  observer.observe(row);
  return () => observer.disconnect();
}
