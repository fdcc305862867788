import { liveValue } from '@app/utils/liveValue';

/** The row of the last binder page that is being corrected. */
export const binderEditorRow = liveValue<number | null>(null);
