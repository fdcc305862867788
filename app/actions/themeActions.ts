/**
 * Builds the action objects for the theme, the system-settings switch and the about section.
 */
export const setIsDarkTheme = (isDark: boolean) => ({ type: 'TOGGLE_THEME' as const, isDark });

export const toggleUseSystemSettings = () => ({ type: 'TOGGLE_USE_SYSTEM_SETTINGS' as const });

export const toggleAboutExpanded = () => ({ type: 'TOGGLE_ABOUT_EXPANDED' as const });
