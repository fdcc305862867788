import type { CSSProperties } from 'react';

/** Section titles of the home and market screens. */
export const SECTION_TITLE: CSSProperties = { fontWeight: 700, fontSize: '0.9375rem', lineHeight: 4 / 3 };
