import { record } from '@editor/services/answers';
import type { Asset, AssetShortHeader } from '@editor/services/asset';
import { isMissingFile, loadStoreFile } from '@editor/services/loadStoreFile';
import type { Session } from '@editor/services/makeServiceClient';
import { shopApi } from '@editor/services/shop';
import { addTokenToUrl, openBoughtFile } from '@foundation/files/boughtFiles';
import { Store } from '@foundation/Store';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import { isPrivateAssetUrl } from './assetKinds';

interface Authorization {
  userId: string;
  token: string;
}

/** The assets that must be bought. Their files are only for those who have a token of the shop, which expires. */
export class PrivateAssets {
  readonly store = new Store<{ authorization: Authorization | null }>({ authorization: null });
  #renewal: { userId: string; token: Promise<string> } | null = null;

  /** Null when this user has none yet. */
  getToken({ userId }: Session): string | null {
    const { authorization } = this.store.getState();
    return authorization?.userId === userId ? authorization.token : null;
  }

  /** Several calls at once ask for one token. */
  renewToken = (session: Session): Promise<string> => {
    const { userId } = session;
    // Another user may have signed in meanwhile.
    if (this.#renewal?.userId === userId) return this.#renewal.token;
    const token = this.#authorize(session).finally(() => {
      if (this.#renewal?.token === token) this.#renewal = null;
    });
    this.#renewal = { userId, token };
    return token;
  };

  async #authorize(session: Session): Promise<string> {
    const token = await shopApi('POST /asset-pack/action/authorize', { body: {}, session });
    this.store.update({ authorization: { userId: session.userId, token } });
    return token;
  }

  /** All sounds of a pack. The URL works for a while. */
  async getAudioArchiveUrl(session: Session, packId: string): Promise<string> {
    const url = `${getServiceUrl('privateAssets')}/${encodeURIComponent(packId)}/resources/audio.zip`;
    return addTokenToUrl(url, await this.renewToken(session));
  }

  /** Its files can be loaded from then on, by `getOpenUrl`. */
  async fetchAsset(session: Session, { id, assetPackId }: AssetShortHeader): Promise<Asset> {
    if (!assetPackId) throw new Error('The asset does not have a private asset pack id.');
    const path = [assetPackId, `${id}.json`].map(encodeURIComponent).join('/');
    const fetchWith = async (token: string) => {
      const url = addTokenToUrl(`${getServiceUrl('privateAssets')}/${path}`, token);
      const asset = await loadStoreFile(url, record<Asset>('id'));
      openFiles(asset, token);
      return asset;
    };
    try {
      return await fetchWith(this.getToken(session) ?? (await this.renewToken(session)));
    } catch (error) {
      if (!isMissingFile(error)) throw error;
      return fetchWith(await this.renewToken(session));
    }
  }
}

function openFiles({ objectAssets = [] }: Asset, token: string): void {
  // No other host may get the token.
  for (const { resources = [] } of objectAssets as { resources?: { file: string }[] }[])
    for (const { file } of resources) if (isPrivateAssetUrl(file)) openBoughtFile(file, token);
}
