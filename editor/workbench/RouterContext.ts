import { createContext } from 'react';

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
