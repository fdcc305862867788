// Until the collection's field vocabulary has landed.
export interface Grade {
  company: string;
  name: string;
  number: number | null;
  cert: string | null;
}
export interface WatchVersion {
  variant: string | null;
  grade: Omit<Grade, 'cert'> | null;
}
/**
 * The order is fixed as company, name, number; without a grade there are still three values, all
 * null.
 */
export const watchGradeBinds = (grade: WatchVersion['grade']) =>
  grade ? [grade.company, grade.name, grade.number] : [null, null, null];
