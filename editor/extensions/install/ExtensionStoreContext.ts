import { record } from '@editor/services/answers';
import { Catalogue } from '@editor/services/Catalogue';
import {
  type ExtensionShortHeader,
  listAllExtensions,
  type Registry,
  type RequiredExtension,
} from '@editor/services/extensionRegistry';
import { loadStoreFile } from '@editor/services/loadStoreFile';
import { hasService } from '@foundation/services/serviceUrls';
import { createContext } from 'react';

export type { ExtensionShortHeader, RequiredExtension } from '@editor/services/extensionRegistry';

/** An extension as stored in a project or in a file of its own. */
export interface SerializedExtension {
  name: string;
  requiredExtensions?: RequiredExtension[];
}

export type ExtensionRegistry = Readonly<Record<string, ExtensionShortHeader>>;

/** What installations need of the store. */
export interface ExtensionSource {
  /** By name. Empty when there is no store; rejects when it can't be reached. */
  getRegistry(): Promise<ExtensionRegistry>;
  getExtension(header: ExtensionShortHeader): Promise<SerializedExtension>;
}

class ExtensionStore
  extends Catalogue<Registry<ExtensionShortHeader> & { byName: ExtensionRegistry }>
  implements ExtensionSource
{
  constructor() {
    super('extensions', 'asset', async () => {
      const registry = await listAllExtensions();
      return {
        ...registry,
        byName: Object.fromEntries(registry.headers.map((header) => [header.name, header])),
      };
    });
  }

  async getRegistry(): Promise<ExtensionRegistry> {
    await this.load();
    const { content, error } = this.store.getState();
    if (!content && hasService('asset'))
      throw new Error(
        `The extension registry could not be loaded (${error instanceof Error ? error.message : error}). This is likely a temporary network issue - try again.`,
      );
    return content?.byName ?? {};
  }

  getExtension = ({ url }: ExtensionShortHeader): Promise<SerializedExtension> =>
    loadStoreFile(url, record<SerializedExtension>('name'));
}

/** For operations, which have no context. */
export const extensionStore = new ExtensionStore();

export const ExtensionStoreContext = createContext(extensionStore);
