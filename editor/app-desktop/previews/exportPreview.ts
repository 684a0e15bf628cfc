import { LocalFileSystem } from '@editor/export/local/LocalFileSystem';
import { findVNRT } from '@editor/preview/findVNRT';
import type { PreviewDebuggerMessage } from '@editor/preview/PreviewDebuggerServer';
import type { PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import {
  getPreviewFolderName,
  type PreviewExportServices,
  runPreviewExport,
} from '@editor/preview/runPreviewExport';
import { optionalRequire } from '@foundation/optionalRequire';
import { localPreviewDebuggerServer } from './LocalPreviewDebuggerServer';

export interface ExportedPreview {
  folder: string;
  /** For games that run already: null unless it is a hot reload. */
  reloadMessage: PreviewDebuggerMessage | null;
}

/** Writes the game into a folder of this window. With `isHotReload`, only what running games need of it. */
export async function exportPreview(
  options: PreviewLaunchOptions,
  services: PreviewExportServices,
  isHotReload: boolean,
): Promise<ExportedPreview> {
  const { vnrtRoot } = await findVNRT();
  console.info(`VNRT found in ${vnrtRoot}`);
  const { dirname, join } = optionalRequire('path')!;
  const generatedFiles = Object.keys(services.getIncludeFileHashs());
  const files = new LocalFileSystem();
  await files.prepare({
    folders: [...new Set([join(vnrtRoot, 'Runtime'), ...generatedFiles.map(dirname)])],
    texts: [join(vnrtRoot, 'Runtime', 'index.html')],
  });
  await files.prepareResources(options.project);

  const folder = join(files.getTemporaryFolder(), getPreviewFolderName(options));
  const debuggerServer = localPreviewDebuggerServer.getServerAddress();
  const isInFrame = options.isForInGameEdition || options.isForGameplayTest;
  const reloadMessage = runPreviewExport(options, services, {
    files,
    vnrtRoot,
    folder,
    isHotReload,
    debuggerConnection: isInFrame ? 'window messages' : debuggerServer,
  });
  await files.applyChanges();
  return { folder, reloadMessage };
}
