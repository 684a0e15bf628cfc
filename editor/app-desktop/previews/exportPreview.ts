import { LocalFileSystem } from '@editor/export/local/LocalFileSystem';
import { findVNRT } from '@editor/preview/findVNRT';
import type { PreviewDebuggerMessage } from '@editor/preview/PreviewDebuggerServer';
import type { PreviewLauncherProps, PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import {
  getPreviewFolderName,
  type PreviewExportServices,
  runPreviewExport,
} from '@editor/preview/runPreviewExport';
import { isBlobURL } from '@editor/project/resourceUrls';
import { isBoughtFile } from '@foundation/files/boughtFiles';
import { downloadUrlsToLocalFiles } from '@foundation/files/downloadUrlsToLocalFiles';
import { isProjectResourcesUrl } from '@foundation/files/projectResourcesUrls';
import { optionalRequire } from '@foundation/optionalRequire';
import { localPreviewDebuggerServer } from './LocalPreviewDebuggerServer';

export interface ExportedPreview {
  folder: string;
  /** For games that run already: null unless it is a hot reload. */
  reloadMessage: PreviewDebuggerMessage | null;
}

/** The URLs of what was downloaded into this window's folders of previews, by path. */
const copies = new Map<string, string>();

/** What was written into this window's folders of previews, by path. */
const writtenTexts = new Map<string, string>();
/** They are as large as the game. The next preview writes all of it again. */
export const forgetWrittenTexts = (): void => writtenTexts.clear();

async function copyUrlFiles(files: LocalFileSystem, folder: string, keepsCopies: boolean): Promise<void> {
  if (!keepsCopies) for (const path of copies.keys()) if (path.startsWith(folder)) copies.delete(path);
  const results = await downloadUrlsToLocalFiles({
    urlContainers: files.getAllUrlFilesIn(folder).filter(({ url, filePath }) => copies.get(filePath) !== url),
    onProgress() {},
    // The game can run without a picture.
    throwIfAnyError: false,
  });
  for (const { item, error } of results) if (!error) copies.set(item.filePath, item.url);
}

/** Writes the game into a folder of this window. With `isHotReload`, only what running games need of it. */
export async function exportPreview(
  options: PreviewLaunchOptions,
  services: PreviewExportServices & Pick<PreviewLauncherProps, 'getResourceAccess'>,
  isHotReload: boolean,
): Promise<ExportedPreview> {
  const { vnrtRoot } = await findVNRT();
  console.info(`VNRT found in ${vnrtRoot}`);
  const { join } = optionalRequire('path')!;
  const files = new LocalFileSystem({
    writtenTexts,
    // Games have another origin than this page, whose own files they can't load. Other devices have no access to those of
    // cloud projects, and must get none.
    shouldDownload: (url) =>
      isBlobURL(url) || isBoughtFile(url) || (!!options.networkPreview && isProjectResourcesUrl(url)),
  });
  // At once: most of them wait for the main process.
  await Promise.all([
    localPreviewDebuggerServer
      .startServer()
      .catch((error) => console.error('Unable to start the Debugger Server for the preview:', error)),
    files.prepare({
      folders: [join(vnrtRoot, 'Runtime')],
      texts: [join(vnrtRoot, 'Runtime', 'index.html')],
    }),
    files.prepareTemporaryFolder(),
    services.updateCode(),
  ]);
  // After the code, which can take long: resources that are added meanwhile are looked at, too.
  await files.prepareResources(options.project);

  const folder = join(files.getTemporaryFolder(), getPreviewFolderName(options));
  const debuggerServer = localPreviewDebuggerServer.getServerAddress();
  const isInFrame = options.isForInGameEdition || options.isForGameplayTest;
  const reloadMessage = await runPreviewExport(options, services, {
    files,
    vnrtRoot,
    folder,
    isHotReload,
    debuggerConnection: isInFrame ? 'window messages' : debuggerServer,
    // Anybody in the network can read what is made for other devices.
    resourceAccess: options.networkPreview ? null : services.getResourceAccess(options.project),
  });
  await files.applyChanges();
  await copyUrlFiles(files, folder, isHotReload && !options.shouldHardReload);
  return { folder, reloadMessage };
}
