/*
 * Provides the command managers that components below register with, nested from the shared one to
 * a window's and a tab's. Lookups go from a manager up through its parents, with its own commands
 * first.
 */
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { type ReactNode, useContext, useEffect } from 'react';
import { CommandManager, CommandManagerContext, ScopedCommandManager } from './CommandManager';

export function CommandManagerProvider({ children }: { children: ReactNode }) {
  const commandManager = useLazyValue(() => new CommandManager());
  return <CommandManagerContext.Provider value={commandManager}>{children}</CommandManagerContext.Provider>;
}

/** Commands registered below are neither listed nor run in another window. */
export function WindowCommandManagerProvider({ children }: { children: ReactNode }) {
  const shared = useContext(CommandManagerContext);
  // When a window and the shared manager both have a command of the same name that can run, the
  // window's is found.
  const commandManager = useLazyValue(() => new CommandManager(shared));
  return <CommandManagerContext.Provider value={commandManager}>{children}</CommandManagerContext.Provider>;
}

interface ScopedCommandManagerProviderProps {
  /** The tab is the current one of its pane. */
  active: boolean;
  children: ReactNode;
}

export function ScopedCommandManagerProvider({ active, children }: ScopedCommandManagerProviderProps) {
  const parent = useContext(CommandManagerContext);
  const commandManager = useLazyValue(() => new ScopedCommandManager(parent));
  // Commands registered before this effect runs wait in the tab's manager, and setActive(true)
  // then passes them to the parent. The cleanup takes them back when the tab is left or unmounted.
  useEffect(() => {
    commandManager.setActive(active);
    return () => commandManager.setActive(false);
  }, [commandManager, active]);
  return <CommandManagerContext.Provider value={commandManager}>{children}</CommandManagerContext.Provider>;
}
