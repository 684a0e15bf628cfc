import { execFileSync } from 'node:child_process';

/**
 * Has a page store something while the processes that write it down stand still for a moment, as on a busy computer. They are
 * those of the browsers whose data is in the folder. The page must have used its storage before: that waits for them.
 */
export async function storeLate(folder: string, store: () => Promise<unknown>): Promise<void> {
  const processes = execFileSync('ps', ['-eo', 'pid=,args='], { encoding: 'utf8' }).split('\n');
  const writers = processes
    .filter((line) => line.includes(folder) && line.includes('StorageService'))
    .map((line) => Number.parseInt(line, 10));
  for (const writer of writers) process.kill(writer, 'SIGSTOP');
  await store();
  setTimeout(() => {
    for (const writer of writers) process.kill(writer, 'SIGCONT');
  }, 500);
}
