/** Why a request for files is refused. The hosted service tells the real status only in the body. */
export class Refusal extends Error {
  override name = 'Refusal';
  constructor(
    readonly status: number,
    readonly error: string,
    message: string,
  ) {
    super(message);
  }
}

/** The refusal behind an error, or nothing when the error is a fault of the server. */
export function refusalOf(error: unknown): Refusal | undefined {
  if (error instanceof Refusal) return error;
  if (!(error instanceof Error) || !('code' in error)) return undefined;
  if (error.code === '23505') return new Refusal(409, 'Duplicate', 'The resource already exists');
  // The file was removed while it was being requested.
  if (error.code === 'ENOENT') return new Refusal(404, 'not_found', 'Object not found');
  if (error.code === '54000') return new Refusal(413, 'Payload too large', error.message);
  // Postgres can't store this file name.
  if (error.code === '22021') return new Refusal(400, 'InvalidRequest', 'Invalid text');
  if (error.code === '42501') return new Refusal(403, 'Unauthorized', error.message);
  return undefined;
}
