import { liveValue } from '@app/utils/liveValue';

const tools = new Set<string>();

/** The camera asks the user which of several cards it sees. The app has no question of its own meanwhile. */
export const isChoiceOpen = liveValue(false);

export function noteChoice(tool: 'scanner' | 'centering', isOpen: boolean): void {
  if (isOpen) tools.add(tool);
  else tools.delete(tool);
  isChoiceOpen.set(tools.size > 0);
}
