/** The largest of what the app is built with. None of it looks at stored data, so it may load while that is on its way. */
export { BaseNavigationContainer } from '@react-navigation/core';
export { createRoot } from 'react-dom/client';
export { Provider } from 'react-redux';
