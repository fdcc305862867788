export {
  dismissNotice,
  dropAccountNotices,
  notify,
  notifyWatchlist,
  setBackgroundNotice,
  withdrawSuccesses,
} from './queue';
export type { BackgroundNotice, NoticeKind, NoticeMessage } from './queue';
