import { createContext } from 'react';

/** What the editor was asked to show: arguments of the page's address, or of the command line. */
export type RouteArguments = Record<string, string>;

export interface Router {
  routeArguments: RouteArguments;
  addRouteArguments(routeArguments: RouteArguments): void;
  removeRouteArguments(names: string[]): void;
  /** Whoever shows the screen of that name removes the arguments. */
  navigateToRoute(route: string, routeArguments?: RouteArguments): void;
}

export const RouterContext = createContext<Router>({
  routeArguments: {},
  addRouteArguments() {},
  removeRouteArguments() {},
  navigateToRoute() {},
});
