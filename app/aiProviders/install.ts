/** Puts a pinned build of an assistant tool into a folder of the user's own. Nothing runs before it was checked. */
import { createWriteStream } from 'node:fs';
import { chmod, mkdir, readdir, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { inTemporaryFolder } from '../files/inTemporaryFolder';
import { remove, rename } from '../files/moveAndRemove';
import { receiveFile } from '../files/receiveFile';
import { limitTime, readBody } from '../requests';
import type { AssistantClientEntry, Machine } from './machine';
import { startGroup } from './startGroup';

/**
 * In milliseconds, so twelve minutes. It limits a whole installation, and it is also the age from
 * which removeLeftovers takes a folder for abandoned. Both must stay the same, or a folder still
 * in use could be removed.
 */
const longestInstallation = 720_000;
const mebibyte = 1024 * 1024;
const largestDownload = 350 * mebibyte;
/**
 * The catch in install recognises this error by its text and passes it on unchanged.
 */
const wrongChecksum = 'The download did not match the published checksum.';

export interface InstallationTarget extends AssistantClientEntry {
  dir: string;
  file: string;
}

/** The pinned build of a tool for this computer, and its place. */
export function target(
  { platform, arch, home, clients }: Machine,
  program: string,
): InstallationTarget | null {
  const key = `${platform}-${arch}`;
  // Own properties only, here and below, so that an inherited name such as `constructor` finds no
  // build.
  const builds = Object.hasOwn(clients, program) ? clients[program] : undefined;
  const entry = builds && Object.hasOwn(builds, key) ? builds[key] : undefined;
  if (!entry) return null;
  // The version is part of the path, so a new build never overwrites an older one.
  const dir = join(home, '.kelvaro', 'assistants', key, program, entry.version);
  return { ...entry, dir, file: join(dir, platform === 'win32' ? `${program}.exe` : program) };
}

const temporaryPrefix = '.install-';

/**
 * Does all its work in a temporary folder and moves the program to its place as the last step.
 * What lies at `entry.file` is therefore complete and has passed the checksum.
 */
export async function install(
  machine: Machine,
  program: string,
  cancel: AbortSignal,
  progress: (text: string) => void,
): Promise<void> {
  const entry = target(machine, program);
  // Only the builds of publishers who have filled the list can install anything.
  if (!entry && !machine.clients[program])
    throw new Error(
      `Install the program "${program}" in its current version, then connect again. You can also use an API key.`,
    );
  // Here the list has the program, but no build for this platform and processor.
  if (!entry)
    throw new Error('Automatic setup is available on macOS and Windows x64. You can also use an API key.');
  const signal = limitTime(cancel, longestInstallation);
  try {
    await mkdir(entry.dir, { recursive: true, mode: 0o700 });
    await removeLeftovers(entry.dir);
    // Inside the target folder, so that the final rename stays on one file system.
    await inTemporaryFolder(join(entry.dir, temporaryPrefix), async (folder) => {
      const [download, client] = [join(folder, 'download'), join(folder, 'client')];
      progress('Downloading…');
      await verifiedDownload(entry, download, signal, (step) => progress(`Downloading · ${step}`));
      progress('Preparing sign-in…');
      await unpack(download, entry.member, client, signal);
      // The last chance to cancel before the program is in place.
      signal.throwIfAborted();
      // Before the rename, so that the program can be run from the moment it appears. Until then
      // it has no such permission.
      await chmod(client, 0o700);
      await rename(client, entry.file);
    });
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    if (code === 'ENOSPC') throw new Error('Free up 1 GB of disk space and try again.');
    if (message === wrongChecksum) throw error;
    throw new Error(
      'Setup could not finish. Check your internet connection and access to your home folder, then try again.',
    );
  }
}

/** An installation that was killed leaves its folder, with up to a gigabyte in it. Others may still run. */
async function removeLeftovers(dir: string): Promise<void> {
  for (const name of await readdir(dir)) {
    const path = join(dir, name);
    // The finished program is in the same folder, but lacks the prefix and is kept.
    const isOurs = name.startsWith(temporaryPrefix);
    if (isOurs && Date.now() - (await stat(path)).mtimeMs > longestInstallation) await remove(path);
  }
}

async function verifiedDownload(
  { url, sha512 }: AssistantClientEntry,
  destination: string,
  signal: AbortSignal,
  progress: (step: string) => void,
): Promise<void> {
  const response = await fetch(url, { redirect: 'error', signal });
  // 0 if the header is missing, which stands for an unknown size: progress is then shown in
  // megabytes, and only the checksum decides.
  const size = Number(response.headers.get('content-length'));
  if (!response.ok || !response.body || size > largestDownload) {
    await response.body?.cancel();
    throw new Error('Download unavailable.');
  }
  let lastStep = '';
  const received = await receiveFile(readBody(response, signal), destination, 'sha512', (soFar) => {
    // Checked again while data arrives, since the announced size can be absent or wrong.
    if (soFar > largestDownload) throw new Error('Unexpected package size.');
    // With 50 of 200 MB received, this gives 25%. It stops at 99%, because the checksum is still
    // to come.
    const step = size
      ? `${Math.min(99, Math.floor((soFar * 100) / size))}%`
      : `${Math.floor(soFar / mebibyte)} MB`;
    if (step !== lastStep) progress(step);
    lastStep = step;
  });
  if ((size && received.size !== size) || received.digest !== sha512) throw new Error(wrongChecksum);
}

/** Takes one file out of an archive. No path of the archive is created on the disk. */
async function unpack(
  input: string,
  member: string | undefined,
  output: string,
  signal: AbortSignal,
): Promise<void> {
  // Without a member, the download is the program itself.
  if (member === undefined) await rename(input, output);
  else {
    const systemRoot = process.env['SystemRoot'] ?? 'C:\\Windows';
    const tar = process.platform === 'win32' ? join(systemRoot, 'System32', 'tar.exe') : '/usr/bin/tar';
    // `-O` writes the member to the standard output, so the name and permissions of the new file
    // are set here and not by the archive.
    const { child, ended, stop } = startGroup([tar, '-xOzf', input, member], { signal });
    child.stdin.end();
    // Has to be drained, or tar could block on a full pipe.
    child.stderr.resume();
    const copied = pipeline(child.stdout, createWriteStream(output, { flags: 'wx', mode: 0o600 }));
    // Waits for both even if one fails, so that neither still uses the temporary folder when it is
    // removed.
    const outcomes = await Promise.allSettled([
      ended.then((status) => {
        if (status !== 0) throw new Error('Extraction failed.');
      }),
      copied.catch((error) => {
        // Once nothing reads its output any more, tar might never end by itself.
        stop();
        throw error;
      }),
    ]);
    for (const outcome of outcomes) if (outcome.status === 'rejected') throw outcome.reason;
  }
  if ((await stat(output)).size === 0) throw new Error('Empty download.');
}
