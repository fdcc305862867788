// The app's name and package id.
export const displayName = 'Varnelle';
export const androidPackage = 'com.quellmark';
