import { createContext, useContext } from 'react';

/** What the editor was asked to show: arguments of the page's URL, or of the command line. */
export type RouteArguments = Record<string, string>;

export interface Router {
  routeArguments: RouteArguments;
  addRouteArguments(routeArguments: RouteArguments): void;
  removeRouteArguments(names: string[]): void;
  /** The screen that handles a route removes its arguments. */
  navigateToRoute(route: string, routeArguments?: RouteArguments): void;
}

export const RouterContext = createContext<Router>({
  routeArguments: {},
  addRouteArguments() {},
  removeRouteArguments() {},
  navigateToRoute() {},
});

const noArguments: RouteArguments = {};

/**
 * The route arguments for the section of the home page that is shown, which removes those that it has followed. There are
 * none until the home page has switched to the right section: the one before it might take them.
 */
export function useSectionArguments(): RouteArguments {
  const { routeArguments } = useContext(RouterContext);
  return 'initial-dialog' in routeArguments ? noArguments : routeArguments;
}
