// Stores the reports that the app sends about itself, since no outside service receives them. They are written to two
// files by turns (log rotation): when the newer one is full, it replaces the older one.
import { appendFile, mkdir, readFile, rename, stat } from 'node:fs/promises';
import { join } from 'node:path';

export const REPORT_KINDS = ['event', 'error', 'log'] as const;

export interface Report {
  kind: (typeof REPORT_KINDS)[number];
  /** The time by the phone's clock, such as 2026-12-24T18:00:00.000Z. */
  at: string;
  /** Identifies one run of the app. */
  session: string;
  name: string;
  details?: unknown;
}

const FILE_SIZE = 1 << 20;

export class Journal {
  readonly #folder: string;
  readonly #newer: string;
  readonly #older: string;
  #written: Promise<void> = Promise.resolve();

  constructor(folder: string) {
    this.#folder = folder;
    this.#newer = join(folder, 'reports.jsonl');
    this.#older = join(folder, 'reports.old.jsonl');
  }

  add(reports: Report[]): Promise<void> {
    const written = this.#written.then(async () => {
      await mkdir(this.#folder, { recursive: true });
      const { size } = await stat(this.#newer).catch(() => ({ size: 0 }));
      if (size > FILE_SIZE) await rename(this.#newer, this.#older);
      // Each report begins with the line break, so that a line which was cut off when the server was killed doesn't
      // spoil the next one.
      await appendFile(this.#newer, reports.map((report) => `\n${JSON.stringify(report)}`).join(''));
    });
    this.#written = written.catch(() => {});
    return written;
  }

  /** All reports, the newest first. */
  async list(): Promise<Report[]> {
    await this.#written;
    const files = await Promise.all(
      [this.#older, this.#newer].map((path) => readFile(path, 'utf8').catch(() => '')),
    );
    return files.join('\n').split('\n').flatMap(parse).reverse();
  }
}

function parse(line: string): Report[] {
  try {
    return [JSON.parse(line) as Report];
  } catch {
    return [];
  }
}

export const isReport = (value: unknown): value is Report => {
  const report = value as Partial<Report> | null;
  return (
    REPORT_KINDS.includes(report?.kind as Report['kind']) &&
    typeof report?.at === 'string' &&
    Number.isFinite(Date.parse(report.at)) &&
    typeof report.session === 'string' &&
    typeof report.name === 'string'
  );
};
