/** The kinds of widgets that the app brings along, as an installed app declares them to its phone. */
interface Kind {
  label: string;
  width: number;
  height: number;
}

const SQUARE = { width: 110, height: 110 };
const FLAT = { width: 250, height: 110 };

export const KINDS: Readonly<Record<string, Kind>> = {
  VarnellePortfolioProvider: { label: 'Portfolio Value', ...SQUARE },
  VarnelleMoversProvider: { label: 'Top Movers', ...FLAT },
  VarnelleCardProvider: { label: 'Card Price', ...SQUARE },
  VarnelleWatchlistProvider: { label: 'Watchlist', ...FLAT },
};

export const SMALLEST = 110;
export const LARGEST = 400;
