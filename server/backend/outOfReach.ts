/** Something that the backend needs has gone away, and may be back for the next request. */
export class OutOfReach extends Error {
  override name = 'OutOfReach';
}
