import { text } from 'node:stream/consumers';

let input: Promise<string> | undefined;

/** The whole of it. It can only be read once, and not every reader knows of the others. */
export const readStandardInput = (): Promise<string> => {
  input ??= text(process.stdin);
  return input;
};
