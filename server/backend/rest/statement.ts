// Builds statements safely: names are always quoted, and values always parameters.

export const quote = (name: string) => `"${name.replaceAll('"', '""')}"`;

export class Parameters {
  readonly values: unknown[] = [];
  /** How many comparisons the statement makes with them. */
  comparisons = 0;

  /** Adds a value and returns its placeholder in the statement. */
  add(value: unknown): string {
    this.values.push(value);
    return `$${this.values.length}`;
  }
}
