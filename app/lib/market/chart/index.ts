/** The arithmetic that all charts of prices, values and indexes share. */
export * from './dates';
export * from './line';
export * from './series';
export * from './smooth';
export * from './timeframes';
