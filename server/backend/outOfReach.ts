/** The database or the mail server can't be reached. The next request may succeed. */
export class OutOfReach extends Error {
  override name = 'OutOfReach';
}
