import { optionalRequire } from '@foundation/optionalRequire';

/** Where the game runtime is on this computer: the build puts it beside the app. */
export async function findVNRT(): Promise<{ vnrtRoot: string }> {
  const path = optionalRequire('path');
  const fs = optionalRequire('fs');
  const info = optionalRequire('info');
  if (!path || !fs || !info) throw new Error('Unsupported');
  const vnrtRoot = path.dirname(info.applicationFolder);
  if (!(await fs.promises.exists(path.join(vnrtRoot, 'Runtime')))) throw new Error('Could not find VNRT');
  return { vnrtRoot };
}
