/** Failures in the forms of the hosted service, whose clients tell them apart by status and text. */
export const noRoute = () =>
  Response.json({ message: 'no Route matched with those values' }, { status: 404 });

export const badRequest = (message: string) => Response.json({ message }, { status: 400 });

/** The storage service answers 400 for a missing object, and gives the real status in the body. */
export const noObject = () =>
  Response.json({ statusCode: '404', error: 'not_found', message: 'Object not found' }, { status: 400 });
