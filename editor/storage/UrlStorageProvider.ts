/*
 * Opens projects by their address, without any way to save them back. A startup argument that
 * looks like a URL becomes the file identifier, which `onOpen` passes to `readProject`. There it
 * is first turned into the address to fetch, then checked against the places that projects may
 * come from, and only then requested and parsed. Nothing is kept between calls.
 */
import { isLoopbackUrl } from '@foundation/browser/isLoopbackUrl';
import { fetchFile } from '@foundation/files/fetchFile';
import { readResponse } from '@foundation/files/readResponse';
import { msg } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { getServiceUrl, hasService } from '@foundation/services/serviceUrls';
import { positionalArgumentsKey } from '@foundation/window/EditorWindow';
import type { StorageProvider } from './StorageProvider';
import { urlStorageProviderName } from './storageProviderNames';

/**
 * "blob:" and "data:" need no slashes after the colon, unlike the others. A path such as
 * "/games/a.json" doesn't match.
 */
const acceptedAddress = /^(http|https|ftp|example):\/\/|^(blob|data):/;
const exampleAddress = 'example://';

/** "example://slug" names an example of the engine maker's catalogue. */
function getFetchedAddress(address: string): string {
  if (!address.startsWith(exampleAddress)) return address;
  const slug = address.slice(exampleAddress.length);
  return `${getServiceUrl('examples')}/${slug}/${slug}.json`;
}

/** Without the online services, projects only come from here and from the games site. */
function mayBeOpened(address: string): boolean {
  if (hasService('asset') || /^(blob|data):/.test(address) || isLoopbackUrl(address)) return true;
  // Compares whole origins, that is scheme, host and port, so a host that only begins like an
  // accepted one doesn't pass. `canParse` comes first because `new URL` throws on text that isn't
  // a URL, an empty setting included.
  const { gamesPlayBaseUrl } = ProductConfig;
  return (
    URL.canParse(address) &&
    [window.location.href, gamesPlayBaseUrl].some(
      (site) => URL.canParse(site) && new URL(site).origin === new URL(address).origin,
    )
  );
}

async function readProject(fileIdentifier: string): Promise<{ content: object }> {
  const address = getFetchedAddress(fileIdentifier);
  // Checks the address that will be fetched, not the identifier, so an example is judged by where
  // it leads.
  if (!mayBeOpened(address))
    throw new Error(
      'This project is on another website: it can only be opened from this editor, our games site or this computer.',
    );
  const response = await fetchFile(address, { credentials: 'omit' });
  if (!response.ok) throw new Error(`${address} can't be read (status: ${response.status}).`);
  const text = await (await readResponse(response)).text();
  // An empty body gets a message of its own; other text that isn't JSON fails with the error of
  // `JSON.parse`.
  if (!text) throw new Error("Can't parse data from the URL (is it valid JSON?)");
  return { content: JSON.parse(text) };
}

/** Projects at web URLs, which can only be read: the templates of new games, for example. */
export const UrlStorageProvider: StorageProvider = {
  internalName: urlStorageProviderName,
  name: msg('URL'),
  hiddenInOpenDialog: true,
  hiddenInSaveDialog: true,
  getFileMetadataFromAppArguments: (appArguments) => {
    // The two defaults cover a missing list and an empty one: "" fails the test, which gives null.
    const [fileIdentifier = ''] = appArguments[positionalArgumentsKey] ?? [];
    return acceptedAddress.test(fileIdentifier) ? { fileIdentifier } : null;
  },
  createOperations: () => ({ onOpen: ({ fileIdentifier }) => readProject(fileIdentifier) }),
};
