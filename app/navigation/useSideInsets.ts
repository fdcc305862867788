const NONE = { left: 0, right: 0 } as const;

/** The room that screens leave at their sides for cut-outs: none, on every device. */
export const useSideInsets = () => NONE;
