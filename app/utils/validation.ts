/**
 * Schemas validate what comes from outside: the answer of a server, a file, a stored text. A schema returns the value with
 * its type, or `INVALID`. Fields that an object's schema doesn't name stay, since a newer server may send more of them.
 */
export const INVALID = Symbol('invalid');

export type Schema<Value> = (value: unknown) => Value | typeof INVALID;

export type Fields = Readonly<Record<string, unknown>>;

export const isText = (value: unknown): value is string => typeof value === 'string';
export const isFilledText = (value: unknown): value is string => isText(value) && value !== '';
/** Neither NaN nor infinite. */
export const isNumber = (value: unknown): value is number => Number.isFinite(value);
/** Neither a list nor null. */
export const isObject = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The value's fields, or no fields if it isn't an object. */
export const fieldsOf = (value: unknown): Fields => (isObject(value) ? value : {});

/** Makes a schema of a check: it accepts every value that passes. */
export const where =
  <Value>(isValid: (value: unknown) => boolean): Schema<Value> =>
  (value) =>
    isValid(value) ? (value as Value) : INVALID;

export const text = where<string>(isText);
export const filledText = where<string>(isFilledText);
export const flag = where<boolean>((value) => typeof value === 'boolean');
export const number = where<number>(isNumber);
/** A whole number from 0 on. */
export const count = where<number>((value) => Number.isSafeInteger(value) && (value as number) >= 0);
/** A whole number from 1 on. */
export const numericId = where<number>((value) => Number.isSafeInteger(value) && (value as number) > 0);
export const anything = where<unknown>(() => true);

export const oneOf = <Value extends string>(...values: readonly Value[]): Schema<Value> =>
  where((value) => values.includes(value as Value));

export const nullable =
  <Value>(schema: Schema<Value>): Schema<Value | null> =>
  (value) =>
    value === null ? null : schema(value);

/** Accepts everything: a missing or invalid value is replaced by the other one. */
export const fallback =
  <Value, const Other>(schema: Schema<Value>, other: Other) =>
  (value: unknown): Value | Other => {
    const read = schema(value);
    return read === INVALID ? other : read;
  };

export const optional = <Value>(schema: Schema<Value>) => fallback(schema, undefined);
export const textOrNull = fallback(text, null);
export const numberOrNull = fallback(number, null);

/** One schema for each field. The object itself is returned, unless a fallback has changed it. */
export function object<Value>(fields: {
  readonly [Name in keyof Value]-?: Schema<Value[Name]>;
}): Schema<Value> {
  const schemas: [string, Schema<unknown>][] = Object.entries(fields);
  return (value) => {
    if (!isObject(value)) return INVALID;
    let read = value;
    for (const [name, schema] of schemas) {
      const field = schema(value[name]);
      if (field === INVALID) return INVALID;
      if (field !== value[name]) read = { ...read, [name]: field };
    }
    return read as Value;
  };
}

/** Accepts any list, and drops its invalid elements. */
export const validOf =
  <Element>(schema: Schema<Element>): Schema<Element[]> =>
  (value) =>
    Array.isArray(value)
      ? value.map((element) => schema(element)).filter((element): element is Element => element !== INVALID)
      : INVALID;

/** Accepts a list only if all its elements are valid. */
export const listOf =
  <Element>(schema: Schema<Element>): Schema<Element[]> =>
  (value) => {
    if (!Array.isArray(value)) return INVALID;
    const read = value.map((element) => schema(element));
    return read.includes(INVALID) ? INVALID : (read as Element[]);
  };

/** Accepts what any of the schemas accepts; the first that does decides the result. */
export const anyOf =
  <Value>(...schemas: readonly Schema<Value>[]): Schema<Value> =>
  (value) => {
    for (const schema of schemas) {
      const read = schema(value);
      if (read !== INVALID) return read;
    }
    return INVALID;
  };
