import type { CommandName } from '@foundation/preferences/CommandName';
import { createContext } from 'react';

/** One of the things that a command can be done with: a scene to open, an object to edit... */
export interface CommandOption {
  text: string;
  handler: () => void;
  iconSrc?: string;
}

export type Command =
  | { handler: () => void; generateOptions?: undefined }
  /** Called each time the options are shown. */
  | { generateOptions: () => CommandOption[]; handler?: undefined };

export type NamedCommand = { name: CommandName } & Command;

/** A command that asks the user to choose an option. */
export type CommandWithOptions = Extract<NamedCommand, { handler?: undefined }>;

export interface CommandRegistry {
  registerCommand(name: CommandName, command: Command): void;
  /** If a command is passed, only that exact one is deregistered. */
  deregisterCommand(name: CommandName, command?: Command): void;
  getNamedCommand(name: CommandName): NamedCommand | null;
  getAllNamedCommands(): NamedCommand[];
}

/** The commands that can run now. The first to register a name keeps it until it is free again. */
export class CommandManager implements CommandRegistry {
  readonly #commands = new Map<CommandName, Command>();

  registerCommand(name: CommandName, command: Command): void {
    if (!this.#commands.has(name)) this.#commands.set(name, command);
  }

  deregisterCommand(name: CommandName, command?: Command): void {
    if (!command || this.#commands.get(name) === command) this.#commands.delete(name);
  }

  getNamedCommand(name: CommandName): NamedCommand | null {
    const command = this.#commands.get(name);
    return command ? { name, ...command } : null;
  }

  getAllNamedCommands(): NamedCommand[] {
    return [...this.#commands].map(([name, command]) => ({ name, ...command }));
  }
}

export const CommandManagerContext = createContext<CommandRegistry>(new CommandManager());
