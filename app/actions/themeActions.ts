export const setIsDarkTheme = (isDark: boolean) => ({ type: 'TOGGLE_THEME', isDark });

export const toggleUseSystemSettings = () => ({ type: 'TOGGLE_USE_SYSTEM_SETTINGS' });

export const toggleAboutExpanded = () => ({ type: 'TOGGLE_ABOUT_EXPANDED' });
