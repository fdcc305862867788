// Features that a build can be made with or without.

/** Purchase prices and the log of sales, which the setting `VARNELLE_SALES` brings. */
export const COST_BASIS_SOLD_ENABLED: boolean = import.meta.env.VARNELLE_SALES === 'on';
