import { RouterContext } from '@editor/workbench/RouterContext';
import { hasService } from '@foundation/services/serviceUrls';
import { useContext, useEffect } from 'react';
import { openTab } from '../navigation/openProjectItems';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';

/** The home page has a section for each, and removes the arguments once it shows it. */
const homePageRoutes = [
  'play',
  'learn',
  'build',
  'create',
  'games-dashboard',
  'asset-store',
  'store',
  'education',
];

/**
 * Brings the home page forward when something leads to one of its sections, and opens the lesson or the assistant to which
 * a link leads.
 */
export function useHomePageRoutes(frame: Frame): void {
  const { routeArguments, removeRouteArguments } = useContext(RouterContext);
  const route = routeArguments['initial-dialog'];
  const tutorialId = routeArguments['tutorial-id'] ?? 'flingGame';
  useEffect(() => {
    if (route !== 'onboarding' && route !== 'guided-lesson') return;
    removeRouteArguments(['initial-dialog', 'tutorial-id']);
    if (hasService('asset')) openDialog(frame, { name: 'start in-app tutorial', tutorialId });
  }, [frame, route, tutorialId, removeRouteArguments]);
  useEffect(() => {
    if (route !== 'ask-ai') return;
    removeRouteArguments(['initial-dialog']);
    if (hasService('generation')) openTab(frame, { kind: 'ask-ai', paneIdentifier: 'right' });
  }, [frame, route, removeRouteArguments]);
  useEffect(() => {
    if (!route || !homePageRoutes.includes(route)) return;
    openDialog(frame, null);
    openTab(frame, { kind: 'start page' });
  }, [frame, route]);
}
