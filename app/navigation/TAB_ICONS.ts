/** The five tabs, in their order: the bar and the choice of a start tab draw them from here. */
export const TAB_ICONS = {
  SetsTab: {
    icon: 'view-list-outline',
    iconFocused: 'view-list',
    labelKey: 'navigation.tabs.sets',
  },
  SearchTab: { icon: 'magnify', iconFocused: 'magnify', labelKey: 'navigation.tabs.search' },
  ScanTab: { icon: 'camera-outline', iconFocused: 'camera', labelKey: 'navigation.tabs.scan' },
  FriendsTab: {
    icon: 'account-group-outline',
    iconFocused: 'account-group',
    labelKey: 'navigation.tabs.social',
  },
  UserTab: { icon: 'cards-outline', iconFocused: 'cards', labelKey: 'common.collection' },
} as const;

export type TabRoute = keyof typeof TAB_ICONS;

export const TAB_ROUTES = Object.keys(TAB_ICONS) as TabRoute[];

export const isTabRoute = (name: string): name is TabRoute => name in TAB_ICONS;
