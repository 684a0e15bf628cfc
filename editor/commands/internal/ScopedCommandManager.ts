/*
 * Keeps a tab's commands in a map of its own and mirrors them into the parent registry while the
 * tab is active. Commands may come and go in either state; setActive brings the parent in line.
 */
import type { CommandName } from '@foundation/preferences/CommandName';
import type { Command, CommandRegistry, NamedCommand } from '../CommandManager';

/** The commands of one tab. They are only registered with the window while the tab is active in its pane. */
export class ScopedCommandManager implements CommandRegistry {
  readonly #commands = new Map<CommandName, Command>();
  #isActive = false;

  constructor(private readonly parent: CommandRegistry) {}

  setActive(isActive: boolean): void {
    // A repeated call must not register everything twice.
    if (isActive === this.#isActive) return;
    this.#isActive = isActive;
    for (const [name, command] of this.#commands)
      if (isActive) this.parent.registerCommand(name, command);
      else this.parent.deregisterCommand(name, command);
  }

  registerCommand(name: CommandName, command: Command): void {
    // Removes the former command from the parent too, before the new one takes its name.
    this.deregisterCommand(name);
    this.#commands.set(name, command);
    if (this.#isActive) this.parent.registerCommand(name, command);
  }

  deregisterCommand(name: CommandName, command?: Command): void {
    const registered = this.#commands.get(name);
    // A late cleanup that passes a replaced command must not remove its successor.
    if (!registered || (command && command !== registered)) return;
    this.#commands.delete(name);
    if (this.#isActive) this.parent.deregisterCommand(name, registered);
  }

  getNamedCommand(name: CommandName): NamedCommand | null {
    const command = this.#commands.get(name);
    // Own commands win, even while inactive.
    return command ? { name, ...command } : this.parent.getNamedCommand(name);
  }

  getAllNamedCommands(): NamedCommand[] {
    return [...this.#commands].map(([name, command]) => ({ name, ...command }));
  }
}
