import type { EditKind } from '@editor/project/edits/EditTarget';
import type { ProjectEdit } from '@editor/project/edits/edit';

/** The game reads these from its data, or not at all. */
const kindsWithoutCode: readonly EditKind[] = ['instances', 'functionTexts', 'editorSettings', 'test'];

/**
 * Whether the generated code of extensions may no longer be that of the project. It is made of what extensions hold, and
 * of the sheets that their events link to; refactorings can change any of it.
 */
export function outdatesExtensionsCode({ target, refactors }: ProjectEdit): boolean {
  const { kind, place } = target;
  if (refactors || kind === 'extensions' || kind === 'projectItems') return true;
  if (kindsWithoutCode.includes(kind)) return false;
  if (place.eventsFunctionsExtension) return true;
  return (kind === 'events' || kind === 'variables') && vn.doExtensionsLinkToSheets(place.project);
}
