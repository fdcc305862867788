/*
 * Links the entries of a chain into a tree by their evolvesToIds, skipping ids that the chain
 * doesn't hold.
 */
import type { PokedexEntry } from './species';

export interface EvolutionNode {
  entry: PokedexEntry;
  children: EvolutionNode[];
}

/** A family as a tree; undefined for none. */
export function buildEvolutionTree(chain: readonly PokedexEntry[]): EvolutionNode | undefined {
  const nodes = new Map(chain.map((entry) => [entry.id, { entry, children: [] } as EvolutionNode]));
  for (const { entry, children } of nodes.values())
    children.push(...(entry.evolvesToIds ?? []).flatMap((id) => nodes.get(id) ?? []));
  // A parent outside the chain counts as none; failing that, the first entry is the root.
  const root =
    chain.find(({ evolvesFromId }) => evolvesFromId === null || !nodes.has(evolvesFromId)) ?? chain[0];
  return root && nodes.get(root.id);
}
