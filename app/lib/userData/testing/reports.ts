/** For tests, in the place of `@platform/reports`: a failure that nobody expects fails the test. */
export const reports = {
  error(error: unknown): void {
    throw error;
  },
};
