import { parseMetadata } from '@editor/resources/resourceMetadata';
import { record } from '@editor/services/answers';
import { loadStoreFile } from '@editor/services/loadStoreFile';
import type { Session } from '@editor/services/makeServiceClient';
import { shopApi } from '@editor/services/shop';
import { runInPool } from '@foundation/async/runInPool';
import { addTokenToUrl } from '@foundation/files/boughtFiles';
import { fetchFile } from '@foundation/files/fetchFile';
import { readResponse } from '@foundation/files/readResponse';
import { getServiceUrl } from '@foundation/services/serviceUrls';

interface TemplateResource {
  name: string;
  file: string;
  metadata?: string;
}

const mostAtOnce = 6;

/**
 * The file is stored under the resource's name, so that needs an extension. Its seller may not choose where, or saving the
 * game could overwrite other files there.
 */
function cleanMetadata({ name, file, metadata }: TemplateResource): string {
  const extension = /\.\w+$/.exec(file)?.[0];
  return JSON.stringify({
    ...parseMetadata(metadata ?? ''),
    localFilePath: undefined,
    ...(extension && !name.endsWith(extension) && { extension }),
  });
}

/**
 * Loads a game template that the user has bought, with all its files. They become part of the page, so that the new game
 * never holds a link that only works with the user's token. Returns the URL of the project.
 */
export async function fetchGameTemplate(session: Session, id: string, signal: AbortSignal): Promise<string> {
  const token = await shopApi('POST /game-template/action/authorize', { body: {}, session, signal });
  const baseUrl = `${getServiceUrl('privateGameTemplates')}/${encodeURIComponent(id)}/`;
  const project = await loadStoreFile(
    addTokenToUrl(`${baseUrl}game.json`, token),
    record<{ resources: { resources: TemplateResource[] } }>('resources{}'),
  );
  const files = new Map<TemplateResource, Blob>();
  await runInPool(project.resources.resources, mostAtOnce, async (resource) => {
    resource.metadata = cleanMetadata(resource);
    const url = new URL(resource.file, baseUrl).href;
    // The token is for the template's own files.
    if (!resource.file || !url.startsWith(baseUrl)) return;
    const response = await fetchFile(addTokenToUrl(url, token), { signal });
    if (!response.ok) throw new Error(`A file of the template can't be read (status: ${response.status}).`);
    files.set(resource, await readResponse(response));
  });
  signal.throwIfAborted();
  // Only now that nothing can fail: the page keeps what has such a URL.
  for (const [resource, file] of files) resource.file = URL.createObjectURL(file);
  return URL.createObjectURL(new Blob([JSON.stringify(project)], { type: 'application/json' }));
}
