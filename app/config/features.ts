// What a build has or lacks.

/** Purchase prices and the log of sales. */
export const COST_BASIS_SOLD_ENABLED: boolean = false;
