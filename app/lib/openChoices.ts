import { liveValue } from '@app/utils/liveValue';

const tools = new Set<string>();

/**
 * Whether a camera tool is asking the user which of several cards it sees. The app opens no prompt of its own
 * meanwhile.
 */
export const isChoiceOpen = liveValue(false);

export function noteChoice(tool: 'scanner' | 'centering', isOpen: boolean): void {
  if (isOpen) tools.add(tool);
  else tools.delete(tool);
  isChoiceOpen.set(tools.size > 0);
}
