/** The announcements of new features, and which of them the user has seen. */
import { keyValueStore } from '@platform/keyValue';
import type { ToolName } from '@app/components/camera/CameraHostContext';
import type { GlyphName } from '@app/components/ui/Icon';
import { readStoredJson } from '@app/utils/storedJson';
import { text, validOf } from '@app/utils/validation';

export interface Announcement {
  readonly id: string;
  readonly icon: GlyphName;
  readonly titleKey: string;
  readonly bodyKey: string;
  /** One line each. */
  readonly featureKeys?: readonly string[];
  readonly noteKey?: string;
  /** The camera tool to switch to, and the screen of the scan tab to open. */
  readonly cta?: Readonly<{ tool: ToolName; route: 'Scanner' }>;
}

/** The most important first. */
export const ANNOUNCEMENTS: readonly Announcement[] = [];

export const READ_IDS_KEY = 'announcements.readIds';

const values = keyValueStore();

const store = (ids: readonly string[]) => values.set(READ_IDS_KEY, JSON.stringify(ids));

export const readAnnouncementIds = (): string[] => readStoredJson(READ_IDS_KEY, validOf(text)) ?? [];

export function markAnnouncementRead(id: string): void {
  const ids = readAnnouncementIds();
  if (!ids.includes(id)) store([...ids, id]);
}

/** On a new install all announcements count as read: nothing is news to somebody who is new to the app. */
export function seedAnnouncementsForInstall(hadState: boolean, announcements: readonly Announcement[]): void {
  if (!values.has(READ_IDS_KEY)) store(hadState ? [] : announcements.map(({ id }) => id));
}

export const pickNextUnread = (
  announcements: readonly Announcement[],
  readIds: readonly string[],
): Announcement | undefined => announcements.find(({ id }) => !readIds.includes(id));
