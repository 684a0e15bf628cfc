import createCache, { type EmotionCache } from '@emotion/cache';
import { CacheProvider, Global } from '@emotion/react';
import { usePreference } from '@foundation/preferences/usePreference';
import { ThemeProvider } from '@mui/material/styles';
import { type ReactNode, useContext, useLayoutEffect, useMemo } from 'react';
import { PortalContainerContext } from '../window/PortalContainerContext';
import { useWindowSize } from '../window/useWindowSize';
import { makeGlobalStyles } from './internal/globalStyles';
import { openInContainer } from './internal/openInContainer';
import { themePreferences } from './preferences';
import { resolveTheme } from './resolveTheme';
import { UiThemeContext } from './UiThemeContext';

const mainCache = createCache({ key: 'vn' });

/** Styles are inserted into the document that shows the controls, before its other styles. */
function createCacheFor({ head }: Document): EmotionCache {
  const insertionPoint = head.ownerDocument.createComment('styles of the controls');
  head.appendChild(insertionPoint);
  // Emotion needs an element, but only uses it as an insertion point in the head.
  return createCache({ key: 'vn', container: head, insertionPoint: insertionPoint as Node as HTMLElement });
}

interface UiThemeProviderProps {
  /** Shows this theme whatever the preferences say. */
  forcedThemeName?: string;
  children: ReactNode;
}

/** Provides the theme: mounted at the root of the page, and of every pop-out window. */
export function UiThemeProvider({ forcedThemeName, children }: UiThemeProviderProps) {
  const chosenThemeName = usePreference(themePreferences.themeName);
  const language = usePreference(themePreferences.language);
  const { isMobile } = useWindowSize();
  const container = useContext(PortalContainerContext);
  const themeName = forcedThemeName ?? chosenThemeName;

  const theme = useMemo(
    () => resolveTheme({ themeName, language, isMobile }),
    [themeName, language, isMobile],
  );
  const globalStyles = useMemo(
    () => makeGlobalStyles(theme.styles, theme.controlsTheme.palette.mode),
    [theme],
  );

  useLayoutEffect(() => {
    try {
      const { body } = container?.ownerDocument ?? document;
      if (!body) throw new Error('Document has no body.');
      body.className = theme.varnothTheme.uiRootClassName;
    } catch (error) {
      console.error('An error occurred while changing global theme:', error);
    }
  }, [theme, container]);

  const controlsTheme = useMemo(() => openInContainer(theme.controlsTheme, container), [theme, container]);
  const cache = useMemo(
    () =>
      container && container.ownerDocument !== document ? createCacheFor(container.ownerDocument) : mainCache,
    [container],
  );

  return (
    <UiThemeContext value={theme.varnothTheme}>
      <CacheProvider value={cache}>
        <Global styles={globalStyles} />
        <ThemeProvider theme={controlsTheme}>{children}</ThemeProvider>
      </CacheProvider>
    </UiThemeContext>
  );
}
