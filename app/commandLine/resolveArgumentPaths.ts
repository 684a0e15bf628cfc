import { resolve } from 'node:path';
import type { AppArguments } from '../channels';

/** Projects can be URLs, links name no file, and a command takes data or "-" in place of a path. */
const isPath = (text: string): boolean =>
  text !== '' && text !== '-' && !/^([[{]|[a-z][a-z\d+.-]+:)/i.test(text);

/** Paths on a command line are relative to where it was typed, not to the process that runs it. */
export function resolveArgumentPaths(args: AppArguments, workingDirectory: string): AppArguments {
  const toAbsolute = (value: string): string => {
    const text = value.trim();
    return isPath(text) ? resolve(workingDirectory, text) : value;
  };
  const { 'cmd-args': commandArgs, 'results-path': resultsPath } = args;
  // The arguments of this command are names of tests.
  const takesPaths = args['run-command'] !== 'RUN_ALL_TESTS';
  return {
    ...args,
    _: args._.map(toAbsolute),
    ...(commandArgs !== undefined && {
      'cmd-args': [commandArgs].flat().map((value) => (takesPaths ? toAbsolute(value) : value)),
    }),
    ...(resultsPath && { 'results-path': toAbsolute(resultsPath) }),
  };
}
