interface Props {
  /** Edge length in CSS pixels. */
  size: number;
}

/** The picture that the start shows too, so it is there already. What it stands beside says the name. */
export const AppLogo = ({ size }: Props) => (
  <img src="/icon.svg" alt="" width={size} height={size} style={{ borderRadius: size * 0.23 }} />
);
