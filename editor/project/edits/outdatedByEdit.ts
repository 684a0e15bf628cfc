/** What an edit outdates of all that is generated for games. */
import type { EditKind, EditPlace } from './EditTarget';
import type { ProjectEdit } from './edit';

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

/**
 * The lists of events and instances that may have another content: previews make the code and the data of these again. All
 * else is compared with what the last preview was made of.
 */
export function findOutdatedLists({ target, refactors }: ProjectEdit): readonly object[] | 'all' {
  // Calls follow the functions of an extension.
  if (refactors || target.kind === 'extensions') return 'all';
  switch (target.kind) {
    case 'instances':
      return [target.instances];
    case 'events':
      return [target.events];
    case 'functionTexts':
    case 'editorSettings':
    case 'test':
      return [];
    default:
      // Events and instances have variables of their own, for one.
      return findLists(target.place);
  }
}

const findLists = ({
  layout,
  externalLayout,
  externalEvents,
  eventsBasedObjectVariant,
  eventsFunction,
}: EditPlace): object[] =>
  [
    ...[layout, externalLayout, eventsBasedObjectVariant].map((owner) => owner?.getInitialInstances()),
    ...[layout, externalEvents, eventsFunction].map((owner) => owner?.getEvents()),
  ].filter((list) => list !== undefined);
