import { optionalRequire } from '../optionalRequire';

export async function readJSONFile(path: string): Promise<unknown> {
  const fs = optionalRequire('fs');
  if (!fs) throw new Error('Filesystem is not supported.');
  try {
    return JSON.parse(await fs.promises.readText(path));
  } catch (cause) {
    throw new Error(`${path} is a corrupted/malformed file.`, { cause });
  }
}
