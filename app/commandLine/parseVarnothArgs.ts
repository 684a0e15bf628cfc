import type { AppArguments } from '../channels';
import { isDeepLinkArgument } from '../deepLinks/parseDeepLink';

/** Boolean flags, with their defaults. */
const booleanFlags = {
  'dev-tools': false,
  'disable-update-check': false,
  'keep-open': false,
  'block-on-diagnostic-errors': null,
  json: false,
  'dry-run': false,
  'read-only': false,
  mcp: false,
  show: false,
} as const;
type BooleanFlag = keyof typeof booleanFlags;

const textFlags = ['run-command', 'cmd-args', 'results-path', 'generation-api-url'] as const;
const numberFlags = ['timeout-ms', 'loading-timeout-ms'] as const;

const readSwitch = (argument: string): { name: string; value?: string } | null => {
  const [, name, value] = /^--([^=]*)(?:=(.*))?$/s.exec(argument) ?? [];
  return name === undefined ? null : { name, value };
};

const includes = <Name extends string>(names: readonly Name[], name: string): name is Name =>
  (names as readonly string[]).includes(name);
const isBooleanFlag = (name: string): name is BooleanFlag => Object.hasOwn(booleanFlags, name);
const isOwnSwitch = (name: string): boolean =>
  isBooleanFlag(name) ||
  isBooleanFlag(name.replace(/^no-/, '')) ||
  includes(textFlags, name) ||
  includes(numberFlags, name);

/** Parses the command line, without the executable. */
export function parseVarnothArgs(commandLine: string[]): AppArguments {
  // On Windows, a quote in a link ends its argument: what follows would come from whoever has made the link.
  const link = commandLine.findIndex(isDeepLinkArgument);
  const own = link < 0 ? commandLine : commandLine.slice(0, link + 1);
  // Switches inserted by other software must not be taken for the value of the preceding flag.
  const rest = own.filter((argument) => isOwnSwitch(readSwitch(argument)?.name ?? 'json'));
  const args: AppArguments = { _: [], ...booleanFlags };
  while (rest.length > 0) {
    const argument = rest.shift()!;
    const { name, value } = readSwitch(argument) ?? {};
    if (name === undefined) args._.push(argument);
    else if (isBooleanFlag(name)) args[name] = value !== 'false';
    else if (includes(textFlags, name) || includes(numberFlags, name)) {
      const text = value ?? (rest[0]?.startsWith('--') ? '' : (rest.shift() ?? ''));
      if (includes(numberFlags, name)) args[name] = Number(text);
      // Repeated, the arguments of the command form a list.
      else if (name === 'cmd-args' && args[name] !== undefined) args[name] = [args[name], text].flat();
      else args[name] = text;
    } else args[name.slice('no-'.length) as BooleanFlag] = false;
  }
  return args;
}

/** The arguments of a second instance. It parses its command line itself, since the forwarded one can be reordered. */
export const parseSecondInstanceArgs = (launch: {
  commandLine: string[];
  data: { args?: AppArguments } | null;
}): AppArguments => launch.data?.args ?? parseVarnothArgs(launch.commandLine.slice(2));
