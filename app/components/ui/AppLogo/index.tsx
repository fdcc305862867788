interface Props {
  /** Edge length in CSS pixels. */
  size: number;
}

/** Uses the splash's picture, which is loaded already. The text beside it tells the app's name. */
export const AppLogo = ({ size }: Props) => (
  <img src="/icon.svg" alt="" width={size} height={size} style={{ borderRadius: size * 0.23 }} />
);
