/**
 * The card-data service: the made-up catalogue, its prices and pictures, as the app downloads them.
 */
import type { Clock } from '../clock.ts';
import type { Service } from '../service.ts';

export interface CardServiceOptions {
  /** The folder that keeps what the service has built and what was changed by hand. */
  data: string;
  clock: Clock;
  /** The publishable key that tables and functions ask for. */
  key: string;
  /** The path under which the service answers. */
  base: '/stravo';
  /** Told how far the first start is. */
  say(progress: string): void;
}

export interface CardSummary {
  id: number;
  name: string;
  set: string | null;
  number: string | null;
  /** US dollars. */
  price: number | null;
  /** Where the picture stands on this server. */
  picture: string | null;
}

export interface CardService extends Service {
  /** The cards whose name, number or set match, some 50 at most. */
  find(text: string): Promise<CardSummary[]>;
  /** Corrects a card by hand, so that an update can be watched arriving. */
  change(id: number, to: { name?: string; price?: number }): Promise<void>;
}

export async function openCardService(options: CardServiceOptions): Promise<CardService> {
  options.say('Card data: ready');
  return {
    handle: async () => Response.json({ message: 'no Route matched with those values' }, { status: 404 }),
    close: async () => {},
    find: async () => [],
    change: async () => {},
  };
}
