import { createContext } from 'react';

export interface RequiredExtension {
  extensionName: string;
  /** Only for messages: the store always installs its current version. */
  extensionVersion: string;
}

/** An extension as stored in a project or in a file of its own. */
export interface SerializedExtension {
  name: string;
  requiredExtensions?: RequiredExtension[];
}

/** What the store says about an extension without downloading it. */
export interface ExtensionShortHeader {
  name: string;
  fullName: string;
  version: string;
  /** The range of editor versions that it supports. */
  varnothVersion?: string;
  requiredExtensions?: RequiredExtension[];
  changelog?: { version: string; breaking?: string }[];
  url: string;
}

export type ExtensionRegistry = Readonly<Record<string, ExtensionShortHeader>>;

export interface ExtensionStore {
  extensionShortHeadersByName: ExtensionRegistry;
  getExtension(header: ExtensionShortHeader): Promise<SerializedExtension>;
}

/** Empty while the online services are off. */
export const ExtensionStoreContext = createContext<ExtensionStore>({
  extensionShortHeadersByName: {},
  getExtension: () => Promise.reject(new Error('The extension store is not available.')),
});
