/*
 * Checks that both ways of preparing assets reject when the abort comes during the last
 * asynchronous step before they return their assets.
 */
import type { Project } from '@core/library';
import type { AssetShortHeader } from '@editor/services/asset';
import { expect, it, vi } from 'vitest';
import { disownChangedAssetFiles } from './addAssetToProject';
import { type AssetInstallServices, prepareAssets, prepareEffectAsset } from './installAssets';

vi.mock('./addAssetToProject');

it('adds nothing when the user cancels while the files of the project are compared', async () => {
  const project = { isAlive: true } as Project;
  const header = { id: 'ship', previewImageUrls: [] as string[] } as AssetShortHeader;
  const prepare = {
    objects: (services: AssetInstallServices) => prepareAssets(services, project, [header]),
    effect: (services: AssetInstallServices) => prepareEffectAsset(services, project, header, () => true),
  };
  for (const each of Object.values(prepare)) {
    const cancellation = new AbortController();
    // Aborts after the download has finished, so only the `throwIfAborted` that follows this call
    // can cause the rejection. The implementation serves one call, hence a new one for each round.
    vi.mocked(disownChangedAssetFiles).mockImplementationOnce(async () => cancellation.abort());
    const services = {
      stores: { assets: { fetchPublicAsset: async () => ({ id: 'ship', objectAssets: [] }) } },
      // Lets `prepareAssets` get past the extensions and reach the file comparison.
      installExtension: async () => true,
      signal: cancellation.signal,
    } as unknown as AssetInstallServices;
    await expect(each(services)).rejects.toThrow('aborted');
  }
});
