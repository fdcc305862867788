export { dismissNotice, dropAccountNotices, notify, notifyWatchlist, setBackgroundNotice } from './queue';
export type { BackgroundNotice, NoticeKind, NoticeMessage, WatchlistPayload } from './queue';
