// What the app says of itself.
export const displayName = 'Varnelle';
export const androidPackage = 'com.quellmark';
