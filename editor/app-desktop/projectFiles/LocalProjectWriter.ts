import type { Project } from '@core/library';
import { serializeToJSONInBackground } from '@editor/project/serialization/backgroundSerializer/BackgroundSerializer';
import { serializeInSlices } from '@editor/project/serialization/serializeInSlices';
import { makeProjectFilesInBackground } from './makeProjectFilesInBackground';
import { findKnownReferences, getPartialFilePath } from './partialFiles';
import { writeAndVerifyFiles } from './writeAndVerifyFiles';

interface LocalProjectWriterOptions {
  project: Project;
  filePath: string;
  /** The partial files of the last save. */
  partialFiles: string[];
  useBackgroundSerializer?: boolean;
  canonicalEventSerialization?: boolean;
}

/** Writes a project as one file or as several, and returns the paths of its partial files. */
export async function writeLocalProject({
  project,
  filePath,
  partialFiles: oldPartialFiles,
  useBackgroundSerializer = false,
  canonicalEventSerialization = false,
}: LocalProjectWriterOptions): Promise<string[]> {
  const startTime = performance.now();
  const isSplit = project.isFolderProject();
  const json = useBackgroundSerializer
    ? new TextEncoder().encode(await serializeToJSONInBackground(project))
    : await serializeInSlices(project, { canonicalEventSerialization });
  const serializationTime = performance.now() - startTime;

  const projectFiles = await makeProjectFilesInBackground(
    isSplit
      ? {
          json,
          form: 'several files',
          knownReferences: await findKnownReferences(filePath, oldPartialFiles),
        }
      : { json, form: 'one file' },
  );
  const files = projectFiles.map(({ reference, content }) => ({
    path: reference === null ? filePath : getPartialFilePath(filePath, reference),
    content,
  }));
  const written = new Set(files.map(({ path }) => path));
  await writeAndVerifyFiles(filePath, {
    files,
    removed: oldPartialFiles.filter((path) => !written.has(path)),
    followsLink: true,
  });

  const thread = useBackgroundSerializer ? 'background' : 'main';
  console.info(
    `[LocalProjectWriter] Project file(s) written in ${Math.round(performance.now() - startTime)}ms (including ${Math.round(serializationTime)}ms for ${thread} thread serialization)`,
  );
  written.delete(filePath);
  return [...written];
}
