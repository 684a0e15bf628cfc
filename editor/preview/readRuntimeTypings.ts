/*
 * Reads vnrt.d.ts in one of two ways: fetchRuntimeText serves it outside the desktop app, while
 * the desktop app takes it from the folder that findVNRT reports.
 */
import { isDesktop, optionalRequire } from '@foundation/optionalRequire';
import { fetchRuntimeText } from './findBrowserVNRT';
import { findVNRT } from './findVNRT';

/** Returns the declarations of the global `vnrt`. */
export async function readRuntimeTypings(): Promise<string> {
  if (!isDesktop) return fetchRuntimeText('/Runtime-sources/vnrt.d.ts');
  const { vnrtRoot } = await findVNRT();
  // The assertions rely on the early return above: only the desktop app gets here.
  const file = optionalRequire('path')!.join(vnrtRoot, 'Runtime-sources', 'vnrt.d.ts');
  return optionalRequire('fs')!.promises.readText(file);
}
