import { optionalRequire } from '@foundation/optionalRequire';
import { findVNRT } from './findVNRT';

/** Returns the declarations of the global `vnrt`. Rejects in a browser. */
export async function readRuntimeTypings(): Promise<string> {
  const { vnrtRoot } = await findVNRT();
  const file = optionalRequire('path')!.join(vnrtRoot, 'Runtime-sources', 'vnrt.d.ts');
  return optionalRequire('fs')!.promises.readText(file);
}
