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

function chooseFor(row: HTMLElement): ActionLayout {
  // Not the boxes on the screen: a dialog that opens is still drawn smaller than it is.
  const widths = Array.from(row.children, (button) => parseFloat(getComputedStyle(button).width));
  const { paddingLeft, paddingRight } = getComputedStyle(row);
  return chooseActionLayout(widths, row.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight));
}

/**
 * Lays out the buttons of a row before they are seen, and again when its width changes. A row begins with equal widths,
 * which a button too long for them breaks. So most rows are found right as they stand, and no dialog or sheet has to be
 * laid out several times while it opens.
 */
export function layOutActions(row: HTMLElement, onStack: (isStacked: boolean) => void): () => void {
  const observer = new ResizeObserver(() => {
    if (row.dataset.layout === 'equal' && chooseFor(row) === 'equal') return;
    row.dataset.layout = 'measure';
    const layout = chooseFor(row);
    row.dataset.layout = layout;
    onStack(layout === 'stack');
  });
  observer.observe(row);
  return () => observer.disconnect();
}
