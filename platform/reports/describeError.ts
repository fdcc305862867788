interface ErrorDescription {
  name: string;
  message: string;
  code?: string | number;
  stack?: string;
  /** The message of the error behind this one. */
  cause?: string;
}

const text = (value: unknown) => (typeof value === 'string' && value ? value : undefined);

/** Takes the known fields alone: what else an error carries may be a whole request with its keys. */
export function describeError(thrown: unknown): ErrorDescription {
  try {
    const { name, message, code, stack, cause } = Object(thrown) as Record<string, unknown>;
    return {
      name: text(name) ?? 'Error',
      message: text(message) ?? String(thrown),
      code: typeof code === 'number' ? code : text(code),
      stack: text(stack),
      cause: text((Object(cause) as Partial<Error>).message),
    };
  } catch {
    return { name: 'Error', message: 'An error that can’t be read' };
  }
}
