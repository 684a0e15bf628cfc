import { usePreference } from '@foundation/preferences/usePreference';
import { ThemeProvider } from '@mui/material/styles';
import { type ReactNode, useContext, useMemo } from 'react';
import { PortalContainerContext } from '../window/PortalContainerContext';
import { useWindowSize } from '../window/useWindowSize';
import { openInContainer } from './internal/openInContainer';
import { themePreferences } from './preferences';
import { resolveTheme } from './resolveTheme';

/** Fits the texts of the controls inside to the size of their pane. */
export function BaseThemeProvider({ children }: { children: ReactNode }) {
  const themeName = usePreference(themePreferences.themeName);
  const language = usePreference(themePreferences.language);
  const { isMobile } = useWindowSize();
  const container = useContext(PortalContainerContext);
  const theme = useMemo(
    () => openInContainer(resolveTheme({ themeName, language, isMobile }).controlsTheme, container),
    [themeName, language, isMobile, container],
  );
  return <ThemeProvider theme={theme}>{children}</ThemeProvider>;
}
