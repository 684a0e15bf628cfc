/*
 * Picks the headings for a list of objects and groups from the place being edited. A layout takes
 * precedence over the other parts of the place, and is the one case with a higher scope.
 */
import { type MessageDescriptor, msg } from '@foundation/i18n';
import type { EditPlace } from '../edits/EditTarget';

/** The higher scope has titles only where there is one. */
export interface ObjectsListTitles {
  localScopeObjectsTitle: MessageDescriptor;
  higherScopeObjectsTitle: MessageDescriptor | null;
  localScopeGroupsTitle: MessageDescriptor;
  higherScopeGroupsTitle: MessageDescriptor | null;
}

export function getObjectsListTitlesForScope({
  layout,
  eventsBasedObject,
  eventsFunction,
}: EditPlace): ObjectsListTitles {
  if (layout)
    return {
      localScopeObjectsTitle: msg('Scene Objects'),
      higherScopeObjectsTitle: msg('Global Objects'),
      localScopeGroupsTitle: msg('Scene Groups'),
      higherScopeGroupsTitle: msg('Global Groups'),
    };
  // Inside a function of a custom object, the objects are still its children, but groups get the
  // plain title.
  return {
    localScopeObjectsTitle: eventsBasedObject ? msg("Object's children") : msg('Objects'),
    higherScopeObjectsTitle: null,
    localScopeGroupsTitle: eventsBasedObject && !eventsFunction ? msg("Object's groups") : msg('Groups'),
    higherScopeGroupsTitle: null,
  };
}
