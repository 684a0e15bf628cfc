/** What is the same for all new resources, wherever their file comes from. */
import { allResourceKinds, type ResourceKindMetadata } from '@editor/resources/resourceKinds';
import * as z from 'zod';
import { refuse } from '../model/results';

/**
 * Checks the shape only: each field is optional by itself, so an item with neither `file_path` nor
 * `attachment_id` passes. Unknown keys are refused by `strictObject`.
 */
export const resourceAddition = z.strictObject({
  file_path: z
    .string()
    .max(1000)
    .optional()
    .describe('A file in the folder of the project, relative to it: "assets/hero.png".'),
  attachment_id: z
    .string()
    .optional()
    .describe("In place of `file_path`: a file that the user attached in the editor's own chat."),
  resource_name: z
    .string()
    .optional()
    .describe('By default, its `file_path`, or the name of the attached file.'),
  resource_kind: z
    .string()
    .optional()
    .describe(
      `By default, told from the file's extension. One of: ${allResourceKinds.map(({ kind }) => kind).join(', ')}.`,
    ),
});

export type ResourceAddition = z.output<typeof resourceAddition>;

/** For messages about a resource that doesn't exist. */
export const howToAddResource =
  "To use a file of the project's folder, first add it with `added_resources` of `change_project_properties_resources`.";

/**
 * `hero.PNG` gives `png` and `theme.old.ogg` gives `ogg`. A name without a dot, or with one at its
 * end, gives an empty string.
 */
export const getFileExtensionOfName = (name: string): string =>
  /\.([^.]*)$/.exec(name)?.[1]?.toLowerCase() ?? '';

export const getResourceKindsForFileName = (name: string): ResourceKindMetadata[] =>
  allResourceKinds.filter(({ fileExtensions }) => fileExtensions.includes(getFileExtensionOfName(name)));

/** Throws if the file can't be of the wanted kind, or of any. */
export function chooseResourceKind(fileName: string, wantedKind?: string): ResourceKindMetadata {
  // If several kinds share the extension, the first in the order of `allResourceKinds` wins. A
  // wanted kind narrows the matches but can't override the extension: `hero.png` wanted as `audio`
  // finds nothing unless that kind lists `png`. An empty wanted kind counts as none.
  const kind = getResourceKindsForFileName(fileName).find((each) => !wantedKind || each.kind === wantedKind);
  if (kind) return kind;
  const supported = allResourceKinds.map((each) => `${each.kind} (${each.fileExtensions.join(', ')})`);
  refuse(
    `"${fileName}" cannot be added as a ${wantedKind ? `${wantedKind} ` : ''}resource: its extension is not supported. Supported ones: ${supported.join(', ')}. Skipped.`,
  );
}
