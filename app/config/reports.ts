/** Where the server takes usage and crash reports; they show on its own page. */
export const REPORTS_PATH = '/reports';
