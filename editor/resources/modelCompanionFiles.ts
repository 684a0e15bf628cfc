/** A .glb can keep its textures in files beside it. They are no resources: they go wherever the model goes. */

import type { Project } from '@core/library';
import { getDescriptionLength, readModelDescription } from '@core/tables/modelFiles';
import { isFetchableUrl, isURL } from '@editor/project/resourceUrls';
import { optionalRequire } from '@foundation/optionalRequire';
import { embedInModel } from './embedInModel';

/** Enough for the description of most models. */
const firstReadLength = 64 * 1024;

const isModelFile = (path: string): boolean => /\.glb$/i.test(path);

/** A model can come from anyone: it must not bring other files of this computer into a game. */
const isAcceptable = (file: string): boolean =>
  /\.(png|jpe?g|webp|avif|bin)$/i.test(file) && !file.split(/[/\\]/).includes('..');

/** Of a file beside a model on the web. */
export const getCompanionUrl = (modelUrl: string, file: string): string =>
  new URL(file.split('/').map(encodeURIComponent).join('/'), modelUrl).href;

/** By the URL of the model: previews ask each time. */
const companionsOnWeb = new Map<string, string[]>();

/**
 * The textures that lie beside a .glb on the web. `find` does without those that aren't there, and rejects if the model
 * can't be loaded: then there are none.
 */
export async function findCompanionsOnWeb(
  modelUrl: string,
  find: (modelUrl: string) => Promise<string[]>,
): Promise<string[]> {
  if (!isFetchableUrl(modelUrl) || !isModelFile(new URL(modelUrl).pathname)) return [];
  const known = companionsOnWeb.get(modelUrl);
  if (known) return known;
  const found = await find(modelUrl).catch(() => null);
  if (found) companionsOnWeb.set(modelUrl, found);
  return found ?? [];
}

/** In milliseconds. A server that doesn't answer must not hold up previews. */
const longestRequest = 20_000;

/** For a page that also downloads by itself what it exports. */
export async function requestCompanions(modelUrl: string): Promise<string[]> {
  const signal = AbortSignal.timeout(longestRequest);
  const response = await fetch(modelUrl, { signal });
  // It may be there the next time.
  if (!response.ok) throw new Error(`${modelUrl} can't be read: ${response.status}`);
  const bytes = new Uint8Array(await response.arrayBuffer());
  const names = readModelDescription(bytes)?.companionFiles.filter(isAcceptable) ?? [];
  const found = await Promise.all(
    names.map(async (name) => {
      const { ok } = await fetch(getCompanionUrl(modelUrl, name), { method: 'HEAD', signal });
      return ok ? [name] : [];
    }),
  );
  return found.flat();
}

export async function readCompanionNames(modelPath: string): Promise<string[]> {
  const fs = optionalRequire('fs')!.promises;
  let bytes = await fs.readFirstBytes(modelPath, firstReadLength);
  const length = getDescriptionLength(bytes);
  if (length > bytes.length) bytes = await fs.readFirstBytes(modelPath, length);
  return readModelDescription(bytes)?.companionFiles.filter(isAcceptable) ?? [];
}

/** Returns those that exist in or below the model's folder, as paths from there. Never rejects. */
export async function findModelCompanionFiles(modelPath: string): Promise<string[]> {
  const fs = optionalRequire('fs')?.promises;
  const path = optionalRequire('path');
  if (!fs || !path || !isModelFile(modelPath)) return [];
  try {
    const files = await readCompanionNames(modelPath);
    const folder = path.dirname(modelPath);
    const found = await Promise.all(
      files.map(async (file) => {
        const filePath = path.join(folder, file);
        return (await fs.exists(filePath)) && (await fs.isReallyInside(folder, filePath)) ? [file] : [];
      }),
    );
    return found.flat();
  } catch {
    // Whoever loads or copies the model reports that it can't be read.
    return [];
  }
}

/** Puts its textures into a .glb that goes where no other files can lie beside it. */
export async function embedCompanionFiles(
  model: Blob,
  read: (file: string) => Promise<Blob | null>,
): Promise<Blob> {
  const bytes = new Uint8Array(await model.arrayBuffer());
  const description = getDescriptionLength(bytes) ? readModelDescription(bytes) : null;
  if (!description || description.isVersion1) return model;
  const files = new Map<string, Uint8Array>();
  for (const file of description.companionFiles.filter(isAcceptable)) {
    const blob = await read(file);
    if (blob) files.set(file, new Uint8Array(await blob.arrayBuffer()));
  }
  return files.size > 0 ? embedInModel(bytes, files) : model;
}

/** Stores the textures beside a model that has come into the project's folder. Files that are there already stay. */
export async function writeModelCompanionFiles(
  project: Project,
  modelFile: string,
  read: (file: string) => Promise<Blob | null>,
): Promise<void> {
  const fs = optionalRequire('fs')?.promises;
  const path = optionalRequire('path');
  if (!fs || !path || !isModelFile(modelFile) || isURL(modelFile)) return;
  const projectFolder = path.dirname(project.getProjectFile());
  const modelPath = path.resolve(projectFolder, modelFile);
  for (const file of await readCompanionNames(modelPath)) {
    const filePath = path.join(path.dirname(modelPath), file);
    if ((await fs.exists(filePath)) || !(await fs.isReallyInside(projectFolder, filePath))) continue;
    const blob = await read(file);
    if (!blob) continue;
    await fs.makeFolder(path.dirname(filePath));
    const bytes = new Uint8Array(await blob.arrayBuffer());
    await optionalRequire('channels')!.invoke('local-file-save-from-arraybuffer', bytes, filePath);
  }
}
