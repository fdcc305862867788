// The pieces of a statement: names always quoted, values always as parameters.

export const quote = (name: string) => `"${name.replaceAll('"', '""')}"`;

export class Parameters {
  readonly values: unknown[] = [];

  /** The place in the statement where the value goes. */
  add(value: unknown): string {
    this.values.push(value);
    return `$${this.values.length}`;
  }
}
