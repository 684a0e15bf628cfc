import { useStableCallback } from '@foundation/hooks/useStableCallback';
import type { CommandName } from '@foundation/preferences/CommandName';
import { useContext, useEffect } from 'react';
import { type Command, CommandManagerContext, type CommandOption } from './CommandManager';

function useRegistration(name: CommandName, enabled: boolean, create: () => Command): void {
  const commandManager = useContext(CommandManagerContext);
  const makeCommand = useStableCallback(create);
  useEffect(() => {
    if (!enabled) return;
    const command = makeCommand();
    commandManager.registerCommand(name, command);
    return () => commandManager.deregisterCommand(name, command);
  }, [commandManager, name, enabled]);
}

/** Registers a command for as long as it is enabled. The handler may be a new function at each render. */
export function useCommand(name: CommandName, enabled: boolean, { handler }: { handler: () => void }): void {
  const callHandler = useStableCallback(() => handler());
  useRegistration(name, enabled, () => ({ handler: callHandler }));
}

/** The same for a command with options, which the palette shows. */
export function useCommandWithOptions(
  name: CommandName,
  enabled: boolean,
  { generateOptions }: { generateOptions: () => CommandOption[] },
): void {
  const callGenerator = useStableCallback(() => generateOptions());
  useRegistration(name, enabled, () => ({ generateOptions: callGenerator }));
}
