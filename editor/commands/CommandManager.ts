import { createContext } from 'react';
import type { Command, CommandOption } from './Command';

/** A command that a component offers: it knows what it is done to. */
export interface NamedCommand extends Omit<Command, 'isEnabled' | 'isOn' | 'handler' | 'generateOptions'> {
  isEnabled(): boolean;
  /** A promise when it takes longer. */
  handler?: () => unknown;
  generateOptions?: () => CommandOption[];
}

/** A command that asks the user to choose an option. */
export type CommandWithOptions = NamedCommand & Required<Pick<NamedCommand, 'generateOptions'>>;

export const hasOptions = (command: NamedCommand): command is CommandWithOptions => !!command.generateOptions;

/** The commands that components offer in a window, and those of its parent: what all windows share. */
export class CommandManager {
  protected readonly commands = new Set<NamedCommand>();

  constructor(protected readonly parent: CommandManager | null = null) {}

  registerCommand(command: NamedCommand): void {
    this.commands.add(command);
  }

  deregisterCommand(command: NamedCommand): void {
    this.commands.delete(command);
  }

  /** Includes the commands that can't run now. */
  getRegisteredCommands(): NamedCommand[] {
    return [...new Set([...this.commands, ...(this.parent?.getRegisteredCommands() ?? [])])];
  }

  /** Null while it can't run. Of several with the same name, the first that can. */
  getNamedCommand(name: string): NamedCommand | null {
    return (
      this.getRegisteredCommands().find((command) => command.name === name && command.isEnabled()) ?? null
    );
  }

  /** The commands that can run now. */
  getAllNamedCommands(): NamedCommand[] {
    const commands = new Map<string, NamedCommand>();
    for (const command of this.getRegisteredCommands())
      if (!commands.has(command.name) && command.isEnabled()) commands.set(command.name, command);
    return [...commands.values()];
  }
}

/** The commands of one tab. Its window only offers them while the tab is the current one of its pane. */
export class ScopedCommandManager extends CommandManager {
  #isActive = false;

  setActive(isActive: boolean): void {
    this.#isActive = isActive;
    for (const command of this.commands)
      if (isActive) this.parent?.registerCommand(command);
      else this.parent?.deregisterCommand(command);
  }

  override registerCommand(command: NamedCommand): void {
    super.registerCommand(command);
    if (this.#isActive) this.parent?.registerCommand(command);
  }

  override deregisterCommand(command: NamedCommand): void {
    super.deregisterCommand(command);
    this.parent?.deregisterCommand(command);
  }
}

export const CommandManagerContext = createContext(new CommandManager());
