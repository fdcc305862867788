/** Distances in CSS pixels. Styles name them as `var(--space-md)`, `var(--gutter)` and so on. */
export const space = { xxs: 2, xs: 4, sm: 8, md: 12, lg: 16, xl: 24, xxl: 32 } as const;

export const layout = {
  /** Side padding of screen content, dialogs and sheets. */
  gutter: space.lg,
  /** Side margin and top spacing of blocks on screens with a card grid, so that they line up with it. */
  gridGutter: space.md,
  /** Between sections, and above and below search rows. */
  sectionGap: space.md,
  /** Inner padding of cards. */
  cardPadding: space.md,
  /** Between the rows, columns and chips inside a card. */
  cardGap: space.sm,
} as const;
