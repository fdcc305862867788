/** The page to show in the frame: the path asked for as `?open=`, unless it would lead away from this origin. */
export function appAddress(phoneAddress: string): string {
  const { origin, searchParams } = new URL(phoneAddress);
  const path = searchParams.get('open') ?? '';
  const asked = path.startsWith('/') ? URL.parse(path, origin) : null;
  return asked?.origin === origin ? asked.href : `${origin}/`;
}
