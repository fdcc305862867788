// What a build has or lacks.

/** Purchase prices and the log of sales. Some of the journeys walk through a build that has them. */
export const COST_BASIS_SOLD_ENABLED: boolean = import.meta.env.VARNELLE_SALES === 'on';
