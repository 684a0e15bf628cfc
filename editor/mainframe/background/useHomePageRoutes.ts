import { RouterContext } from '@editor/workbench/RouterContext';
import { useContext, useEffect } from 'react';
import { openTab } from '../navigation/openProjectItems';
import type { Frame } from '../state/Frame';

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

/** Brings the home page forward when something leads to one of its sections. */
export function useHomePageRoutes(frame: Frame): void {
  const { routeArguments } = useContext(RouterContext);
  const route = routeArguments['initial-dialog'];
  useEffect(() => {
    if (!route || !homePageRoutes.includes(route)) return;
    frame.store.update({ openedDialog: null });
    openTab(frame, { kind: 'start page' });
  }, [frame, route]);
}
