/*
 * Binds commands that expect a context to a getter for it, and registers the results while a
 * component is mounted. The context is read at each call, so a new one needs no new registration.
 */
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { useContext, useEffect } from 'react';
import { type Command, isEnabled } from './Command';
import { CommandManagerContext, type NamedCommand } from './CommandManager';

export function bindCommand<Context>(command: Command<Context>, getContext: () => Context): NamedCommand {
  const { isOn: _isOn, handler, generateOptions, ...metadata } = command;
  return {
    ...metadata,
    // Asked anew each time, so the answer follows the context.
    isEnabled: () => isEnabled(command, getContext()),
    handler: handler && (() => handler(getContext())),
    generateOptions: generateOptions && (() => generateOptions(getContext())),
  };
}

/** Offers commands to the palette, the shortcuts and the command line while the component is mounted. */
export function useCommands<Context>(commands: Record<string, Command<Context>>, context: Context): void {
  const commandManager = useContext(CommandManagerContext);
  const latest = useLatestRef(context);
  useEffect(() => {
    // The bound objects are kept because the cleanup has to pass the same ones. A commands object
    // made anew at each render would register everything again each time.
    const registered = Object.values(commands).map((command) => bindCommand(command, () => latest.current));
    for (const command of registered) commandManager.registerCommand(command);
    return () => {
      for (const command of registered) commandManager.deregisterCommand(command);
    };
  }, [commandManager, commands]);
}
