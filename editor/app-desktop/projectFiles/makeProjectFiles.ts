import { withTrailingNewline } from '@foundation/project/serialization';
import { splitIntoPartialObjects } from './splitProject';

export interface ProjectFilesRequest {
  /** The project as the core library writes it. */
  json: string;
  form: 'one file' | 'several files' | 'one compact file';
  /** Names that the partial files can't have: files beside the project that aren't its own. */
  takenReferences?: string[];
}

export interface ProjectFile {
  /** Null for the main file. */
  reference: string | null;
  content: Uint8Array<ArrayBuffer>;
}

/** The files of a project. Those that aren't compact are made for version control, and for people to read. */
export function makeProjectFiles({ json, form, takenReferences }: ProjectFilesRequest): ProjectFile[] {
  const makeFile = (reference: string | null, text: string): ProjectFile => ({
    reference,
    content: new TextEncoder().encode(text),
  });
  const makeReadableFile = (reference: string | null, object: unknown): ProjectFile =>
    makeFile(reference, withTrailingNewline(JSON.stringify(object, null, 2)));

  if (form === 'one compact file') return [makeFile(null, json)];
  const project = JSON.parse(json) as object;
  if (form === 'one file') return [makeReadableFile(null, project)];
  const taken = new Set(takenReferences);
  const { mainObject, partialObjects } = splitIntoPartialObjects(project, (reference) =>
    taken.has(reference),
  );
  return [
    ...partialObjects.map(({ reference, object }) => makeReadableFile(reference, object)),
    makeReadableFile(null, mainObject),
  ];
}
