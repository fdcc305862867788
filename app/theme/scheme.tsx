import { createContext, useContext, type ReactNode } from 'react';
import { useAppState } from '@app/store/useAppState';
import { PaperThemeDark, PaperThemeDefault } from './themes';
import { themeFor } from './tokens';

export const ForceDarkContext = createContext(false);

/** For the rare code that needs to know the scheme itself; styles follow it through their custom properties. */
export function useIsDark(): boolean {
  const forced = useContext(ForceDarkContext);
  const chosen = useAppState((state) => state.themeReducer.isDark);
  return forced || chosen;
}

export const useAppTokens = () => themeFor(useIsDark());

/** Dark whatever the app's theme, as over a camera's picture. Takes no room in the layout. */
export function ForceDark({ when = true, children }: { when?: boolean; children: ReactNode }) {
  return (
    <ForceDarkContext value={when}>
      <div data-scheme={when ? 'dark' : undefined} style={{ display: 'contents' }}>
        {children}
      </div>
    </ForceDarkContext>
  );
}

const blend = ({ colors: { background, surface } }: typeof PaperThemeDark) => ({ background, surface });
const BLEND_LIGHT = blend(PaperThemeDefault);
const BLEND_DARK = blend(PaperThemeDark);

/** The colours of the page and of what lies on it, for headers that should melt into the page. */
export const useBlendColors = () => (useIsDark() ? BLEND_DARK : BLEND_LIGHT);

export const blendHeaderOptions = (backgroundColor: string) => ({
  headerStyle: { backgroundColor },
  headerShadowVisible: false,
});
