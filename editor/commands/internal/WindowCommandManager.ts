import type { CommandName } from '@foundation/preferences/CommandName';
import { CommandManager, type CommandRegistry, type NamedCommand } from '../CommandManager';

/** The commands of one window's editors, in front of those that all windows share. */
export class WindowCommandManager extends CommandManager {
  constructor(private readonly shared: CommandRegistry) {
    super();
  }

  override getNamedCommand(name: CommandName): NamedCommand | null {
    return super.getNamedCommand(name) ?? this.shared.getNamedCommand(name);
  }

  override getAllNamedCommands(): NamedCommand[] {
    const shared = this.shared.getAllNamedCommands().filter(({ name }) => !super.getNamedCommand(name));
    return [...super.getAllNamedCommands(), ...shared];
  }
}
