/**
 * The app's largest libraries. None of them reads stored data, so they are preloaded while that data is still on its
 * way.
 */
export { BaseNavigationContainer } from '@react-navigation/core';
export { createRoot } from 'react-dom/client';
export { Provider } from 'react-redux';
