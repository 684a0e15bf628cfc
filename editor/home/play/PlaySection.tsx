/*
 * Reserves the space in which the games website appears and tells the shared platform store when
 * to show or hide it. The iframe itself is rendered elsewhere; this component only measures its
 * own element and writes the box into the store. Until the page is loaded the space holds a
 * placeholder, or an offer to retry after a failure.
 */
import { RouterContext, useSectionArguments } from '@editor/workbench/RouterContext';
import { i18n, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { useTheme } from '@mui/material/styles';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { useContext, useEffect, useLayoutEffect, useRef } from 'react';
import type { HomeSectionProps } from '../homeTabs';
import { useGamesPlatform } from './GamesPlatform';

/** Keeps the place of the frame with the games website, which stays in the window for a while when this is closed. */
export function PlaySection({ isActive }: HomeSectionProps) {
  const platform = useGamesPlatform();
  const isLoaded = useStoreValue(platform, (state) => state.isLoaded);
  const hasFailed = useStoreValue(platform, (state) => state.hasFailed);
  const theme = useTheme().palette.mode;
  const { 'playable-game-id': gameId } = useSectionArguments();
  const { removeRouteArguments } = useContext(RouterContext);
  const place = useRef<HTMLDivElement>(null);

  useEffect(() => usageAnalytics.reportUsage('play-section-opened'), []);
  // Removing the argument runs the effect again without a game: hide starts the unload timer, and
  // the show right after it stops that timer and keeps the URL already chosen. The store has to
  // get the game before the argument goes.
  useEffect(() => {
    if (!isActive) return;
    platform.show({ theme, language: i18n.locale, gameId });
    if (gameId) removeRouteArguments(['playable-game-id']);
    return platform.hide;
  }, [isActive, platform, theme, gameId, removeRouteArguments]);
  useLayoutEffect(() => {
    const element = place.current;
    if (!element) return;
    const measure = () => {
      const { top, left, width, height } = element.getBoundingClientRect();
      platform.update({ box: { top, left, width, height } });
    };
    // A ResizeObserver also reports once when it starts to observe, which gives the first box
    // without a separate call.
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [platform]);

  return (
    <div ref={place} style={{ display: 'flex', flex: 1, minWidth: 0, minHeight: 0 }}>
      {hasFailed && (
        <RetryPlaceholder onRetry={() => platform.show({ theme, language: i18n.locale })}>
          {t('Error while loading the Play section. Verify your internet connection or try again later.')}
        </RetryPlaceholder>
      )}
      {!isLoaded && !hasFailed && <LoadingPlaceholder />}
    </div>
  );
}
