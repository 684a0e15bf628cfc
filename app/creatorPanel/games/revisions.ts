/** The pending edit of the open project, and the copies that it is saved as. The open file itself is never written. */
import { randomUUID } from 'node:crypto';
import { readFile, rm, stat, writeFile } from 'node:fs/promises';
import { dirname, isAbsolute, join } from 'node:path';
import { exists } from '../../files/exists';
import { apply } from './edits';
import type { Conversation, EditChange, EditResult, Games, SpriteAsset, StoredProject } from './Games';
import { findInstance, findTarget, getFrames } from './scenes';
import { artAuthor, credit, preview } from './sprites';

const mostChanges = 40;

/** Only projects in a single file, whose copy finds their resources beside it. */
export const canEdit = async ({
  project,
  source,
}: Pick<Conversation, 'project' | 'source'>): Promise<boolean> =>
  project !== null &&
  source !== null &&
  isAbsolute(source) &&
  source.toLowerCase().endsWith('.json') &&
  !project.properties.folderProject &&
  (await exists(source));

/** Whether the object of a change shows this image already, and nothing else. */
export async function isShown(
  { project, source, edit }: Conversation,
  change: EditChange,
  { bytes }: SpriteAsset,
): Promise<boolean> {
  const object = project && findTarget(project, change).object;
  const isPending = edit?.changes.some(({ op, object: name }) => op === 'sprite' && name === object?.name);
  if (!object || !source || isPending) return false;
  const [image, ...others] = new Set(getFrames(object).map((frame) => frame.image));
  const resource = project.resources.resources.find(({ name }) => name === image);
  if (!resource || others.length > 0) return false;
  try {
    const file = join(dirname(source), resource.file);
    return (await stat(file)).size === bytes.length && (await readFile(file)).equals(bytes);
  } catch {
    // It is missing, or on the web.
    return false;
  }
}

/** The user may delete other instances before the change is saved. */
function keepInstance(project: StoredProject, change: EditChange): EditChange {
  const { scene } = findTarget(project, change);
  const isAboutInstance = change.op === 'move' || change.op === 'add';
  const instanceId = scene && isAboutInstance && findInstance(scene, change)?.persistentUuid;
  return instanceId ? { ...change, instanceId } : change;
}

export async function propose(conversation: Conversation, changes: EditChange[]): Promise<EditResult> {
  const { project } = conversation;
  if (!project || !(await canEdit(conversation)))
    throw new Error('Save this game as a single local JSON project first.');
  if (changes.length < 1 || changes.length > mostChanges)
    throw new Error('Request up to 40 changes at a time.');
  const { notes, art } = apply(project, changes);
  conversation.edit = { changes: changes.map((change) => keepInstance(project, change)), notes };
  return { notes, sprites: art.map(preview) };
}

export const saveRevision: Games['saveRevision'] = async (conversation) => {
  const { project, source, edit } = conversation;
  if (!project || !source || !edit || !(await canEdit(conversation)))
    throw new Error('Save a local project first.');
  const { output, art } = apply(project, edit.changes);
  const { properties } = output;
  const uuid = randomUUID();
  if (edit.changes.length > 0) {
    // Players go on with what they have saved.
    properties['savesOwner'] ||= properties['projectUuid'];
    properties['projectUuid'] = uuid;
  }
  const { description = '' } = properties;
  if (art.some(({ url }) => url) && !description.includes(credit))
    properties.description = `${description}\n${credit}`;

  const folder = dirname(source);
  const revision = join(folder, `revision-${uuid.slice(0, 12)}.json`);
  const written: string[] = [];
  const write = async (file: string, content: string | Uint8Array): Promise<void> => {
    if (await exists(file)) throw new Error(`${file} exists already.`);
    // Before it is whole: a full disk leaves a part of it.
    written.push(file);
    await writeFile(file, content, { flag: 'wx' });
  };
  try {
    for (const { file, bytes } of art) await write(join(folder, file!), bytes);
    const credits = art.map(({ file, url, name }) =>
      url ? `${file}: ${credit}\n${url}` : `${file}: ${artAuthor.name} CC0 ${artAuthor.address} ${name}`,
    );
    if (art.length > 0) await write(`${revision}.credits.txt`, credits.join('\n'));
    await write(revision, JSON.stringify(output, null, 2));
    return revision;
  } catch (error) {
    for (const file of written) await rm(file, { force: true });
    throw error;
  }
};
