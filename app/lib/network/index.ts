/** Whether the app can reach the network, for whoever needs to know it without the store. */
export { isNetworkOnline, isOfflineState, setNetworkOnline, subscribeNetworkOnline } from './flag';
export { onlineOrRefuse } from './onlineOrRefuse';
export { useNetworkStatus } from './useNetworkStatus';
