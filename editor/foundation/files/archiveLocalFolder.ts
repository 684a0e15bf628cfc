/*
 * Has the main process zip a local folder over IPC, then compares the byte count it replies with
 * to an optional limit. It rejects where the channels are unavailable.
 */
import { optionalRequire } from '../optionalRequire';

const megabyte = 1_000_000;

/** Zips what a folder holds into a file, and returns the file's path. */
export async function archiveLocalFolder({
  path,
  outputFilename,
  sizeLimit,
}: {
  path: string;
  outputFilename: string;
  /** In bytes. */
  sizeLimit?: number;
}): Promise<string> {
  const channels = optionalRequire('channels');
  if (!channels) throw new Error('Archiver unavailable');

  const size = await channels.invoke('local-folder-archive', path, outputFilename);
  console.info(`Archive written at ${outputFilename}, ${size} total bytes.`);
  // The size is known only once the archive is written. A limit of 0 counts as none.
  if (sizeLimit && size > sizeLimit)
    throw new Error(
      `Archive is of size ${Math.round(size / megabyte)} MB, which is above the limit allowed of ${sizeLimit / megabyte} MB.`,
    );
  return outputFilename;
}
