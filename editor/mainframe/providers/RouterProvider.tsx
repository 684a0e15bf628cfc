/*
 * Holds the route arguments in React state and mirrors each change to the window's arguments. Both
 * are updated together by the same operations, so code that changes one of them elsewhere would
 * let them drift apart.
 */
import { type RouteArguments, RouterContext } from '@editor/workbench/RouterContext';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { type ReactNode, useMemo, useState } from 'react';

/** The arguments are also kept in the page's URL, so that they survive a reload. */
export function RouterProvider({ children }: { children: ReactNode }) {
  const [routeArguments, setRouteArguments] = useState(readWindowArguments);

  const operations = useMemo(() => {
    const addRouteArguments = (added: RouteArguments) => {
      EditorWindow.addArguments(added);
      // Updates from the current value, so that several calls in a row don't lose arguments. Those
      // of an earlier route stay until they are removed.
      setRouteArguments((current) => ({ ...current, ...added }));
    };
    return {
      addRouteArguments,
      removeRouteArguments(names: string[]) {
        EditorWindow.removeArguments(names);
        setRouteArguments((current) =>
          Object.fromEntries(Object.entries(current).filter(([name]) => !names.includes(name))),
        );
      },
      // The route comes last and wins over an 'initial-dialog' among the added arguments.
      navigateToRoute: (route: string, added: RouteArguments = {}) =>
        addRouteArguments({ ...added, 'initial-dialog': route }),
    };
  }, []);
  const value = useMemo(() => ({ routeArguments, ...operations }), [routeArguments, operations]);
  return <RouterContext value={value}>{children}</RouterContext>;
}

/**
 * Arguments that aren't strings are left out.
 */
const readWindowArguments = (): RouteArguments =>
  Object.fromEntries(
    Object.entries(EditorWindow.getArguments()).flatMap(([name, value]) =>
      typeof value === 'string' ? [[name, value]] : [],
    ),
  );
