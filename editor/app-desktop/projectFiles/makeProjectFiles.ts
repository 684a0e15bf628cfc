import { withTrailingNewline } from '@editor/project/serialization/serialization';
import { indentJson } from './indentJson';
import { type KnownReferences, splitIntoPartialObjects } from './splitProject';

export interface ProjectFilesRequest {
  /** The project as the core library writes it, in UTF-8. */
  json: Uint8Array<ArrayBuffer>;
  form: 'one file' | 'several files';
  knownReferences?: KnownReferences;
}

export interface ProjectFile {
  /** Null for the main file. */
  reference: string | null;
  content: Uint8Array<ArrayBuffer> | Blob;
}

/** The files of a project, made for version control, and for users to read. */
export function makeProjectFiles({ json, form, knownReferences }: ProjectFilesRequest): ProjectFile[] {
  if (form === 'one file') return [{ reference: null, content: indentJson(json) }];
  const makeReadableFile = (reference: string | null, object: unknown): ProjectFile => ({
    reference,
    content: new TextEncoder().encode(withTrailingNewline(JSON.stringify(object, null, 2))),
  });
  const project = JSON.parse(new TextDecoder().decode(json)) as object;
  const { mainObject, partialObjects } = splitIntoPartialObjects(project, knownReferences);
  return [
    ...partialObjects.map(({ reference, object }) => makeReadableFile(reference, object)),
    makeReadableFile(null, mainObject),
  ];
}
