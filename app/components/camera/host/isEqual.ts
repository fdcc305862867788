/**
 * Compares shallowly with Object.is, going by the keys of `a` alone.
 */
export const isEqual = <Record extends object>(a: Record, b: Record): boolean =>
  (Object.keys(a) as (keyof Record)[]).every((key) => Object.is(a[key], b[key]));
