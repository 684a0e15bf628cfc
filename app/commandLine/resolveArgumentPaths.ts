import { resolve } from 'node:path';
import type { AppArguments } from '../channels';

/** Projects can lie on the web, links name no file, and a command takes data or "-" in place of a path. */
const isPath = (text: string): boolean =>
  text !== '' && text !== '-' && !/^([[{]|[a-z][a-z\d+.-]+:)/i.test(text);

/** Paths on a command line are meant from where it was typed, and not from where another process runs it. */
export function resolveArgumentPaths(args: AppArguments, workingDirectory: string): AppArguments {
  const toAbsolute = (value: string): string => {
    const text = value.trim();
    return isPath(text) ? resolve(workingDirectory, text) : value;
  };
  const { 'cmd-args': commandArgs, 'results-path': resultsPath } = args;
  return {
    ...args,
    _: args._.map(toAbsolute),
    ...(commandArgs !== undefined && { 'cmd-args': [commandArgs].flat().map(toAbsolute) }),
    ...(resultsPath && { 'results-path': toAbsolute(resultsPath) }),
  };
}
