/**
 * Collects what one write has touched. Every change of the user's data has to be noted here, or no screen hears of it.
 */
export class ChangeBuilder {
  listIndex = false;
  listSet = false;
  watchlistIndex = false;
  watchlistMembership = false;
  sync = false;
  sales = false;
  wiped = false;
  readonly lists = new Set<string>();
  readonly listMembership = new Set<string>();
  readonly cells = new Set<string>();
  readonly items = new Set<string>();
  readonly watchlists = new Set<string>();
  readonly watchedItems = new Set<string>();

  /** A row of the item in the list changed; with `membership`, one came or went. */
  touchCell(listId: string, itemId: string, membership: boolean): void {
    this.lists.add(listId);
    this.cells.add(cellKey(listId, itemId));
    this.items.add(itemId);
    this.listIndex = true;
    if (membership) this.listMembership.add(listId);
  }

  /** The list's own fields changed; with `listSet`, it is new or gone. */
  touchList(listId: string, listSet = false): void {
    this.lists.add(listId);
    this.listIndex = true;
    if (listSet) this.listSet = true;
  }

  touchEntry(watchlistId: string, itemId: string, membership: boolean): void {
    this.watchlists.add(watchlistId);
    this.watchedItems.add(itemId);
    this.watchlistIndex = true;
    if (membership) this.watchlistMembership = true;
  }

  touchWatchlist(watchlistId: string): void {
    this.watchlists.add(watchlistId);
    this.watchlistIndex = true;
  }

  touchSync(): void {
    this.sync = true;
  }

  touchSales(): void {
    this.sales = true;
  }

  markWiped(): void {
    this.wiped = true;
  }

  isEmpty(): boolean {
    return !(this.wiped || this.sync || this.sales || this.listIndex || this.watchlistIndex);
  }
}

export const cellKey = (listId: string, itemId: string): string => `${listId}|${itemId}`;
