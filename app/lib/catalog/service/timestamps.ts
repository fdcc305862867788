/**
 * The card-data service's times. They are stored and sent back exactly as they came, since they are finer than a
 * `Date`; reading them only serves to compare them.
 */

const FORM =
  /^(?<day>\d{4}-\d\d-\d\d)(?:[T ](?<time>\d\d:\d\d(?::\d\d)?)(?:\.(?<fraction>\d+))?(?<zone>Z|[+-]\d\d(?::?\d\d)?)?)?$/;

/** Milliseconds, or null when the text is no time. Without a zone it is UTC, without a time of day midnight. */
export function toEpochMs(text: string | null): number | null {
  const { day, time = '00:00', fraction = '', zone = 'Z' } = FORM.exec(text?.trim() ?? '')?.groups ?? {};
  if (!day) return null;
  const [, hours, minutes = '00'] = /^([+-]\d\d):?(\d\d)?$/.exec(zone) ?? [];
  const seconds = time.length === 5 ? ':00' : '';
  const parsed = Date.parse(
    `${day}T${time}${seconds}.${fraction.slice(0, 3).padEnd(3, '0')}${hours ? `${hours}:${minutes}` : 'Z'}`,
  );
  return Number.isFinite(parsed) ? parsed : null;
}

/** Negative when `a` is earlier, positive when it is later, null when either is no time. */
export function compareTimestamps(a: string | null, b: string | null): number | null {
  const [first, second] = [toEpochMs(a), toEpochMs(b)];
  if (first === null || second === null) return null;
  return first - second || microseconds(a!) - microseconds(b!);
}

const microseconds = (text: string) => Number((/\.\d{3}(\d{1,3})/.exec(text)?.[1] ?? '').padEnd(3, '0'));
