/*
 * Shows the members of an object group, with a field to add one and a button on each row to remove
 * it. It keeps no state: additions and removals are passed to the callbacks, and the list follows
 * the names that come back in the props. Types and icons are looked up by name in the objects that
 * the accessor has in scope.
 */
import { ObjectSelector } from '@editor/pickers/ObjectSelector';
import { useObjectThumbnails } from '@editor/pickers/useObjectThumbnails';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { msg, t } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { List } from '@ui/lists/List';
import { ListIcon } from '@ui/lists/ListIcon';
import { ListItem } from '@ui/lists/ListItem';
import { NoticeMessage } from '@ui/status/NoticeMessage';

interface ObjectGroupEditorProps {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  groupObjectNames: readonly string[];
  onObjectAdded(name: string): void;
  onObjectRemoved(name: string): void;
  /**
   * Hides the field and the remove buttons, which leaves a list to read.
   */
  isObjectListLocked?: boolean;
}

/**
 * Takes undefined for mixed types. An empty type gets the same message, as it names no kind that
 * could be shown.
 */
export const describeCommonType = (type: string | undefined): string =>
  type
    ? t(
        'This group contains objects of the same kind ({type}). You can use actions and conditions related to this kind of objects in events with this group.',
        { type },
      )
    : t(
        "This group contains objects of different kinds. You'll only be able to use actions and conditions common to all objects with this group.",
      );

/** The members of a group, and what they have in common. */
export function ObjectGroupEditor(props: ObjectGroupEditorProps) {
  const { projectScopedContainersAccessor: accessor, groupObjectNames: names, isObjectListLocked } = props;
  const getThumbnail = useObjectThumbnails(accessor.getScope().project);
  const objects = accessor.get().getObjectsContainersList();
  // The set drops repeated types, so `otherTypes` is empty when the members agree. Two sprites
  // give 'Sprite' and no others, while a sprite and a text leave one in `otherTypes` and the
  // notice speaks of different kinds.
  const [type, ...otherTypes] = new Set(names.map((name) => objects.getTypeOfObject(name)));
  // The field also reports what was only typed.
  const add = (name: string) => {
    // Skips names without an object and those already in the group. The rows use the name as their
    // key, so a repeated one would clash.
    if (objects.findObject(name) && !names.includes(name)) props.onObjectAdded(name);
  };

  return (
    <ColumnStack noMargin>
      {names.length > 0 && (
        <NoticeMessage kind="info">
          {describeCommonType(otherTypes.length === 0 ? type : undefined)}{' '}
          {t('Variables declared in all objects of the group will be visible in event expressions.')}
        </NoticeMessage>
      )}
      {!isObjectListLocked && (
        <ObjectSelector
          id="group-object-selector"
          projectScopedContainersAccessor={accessor}
          value=""
          onChange={add}
          hintText={msg('Choose an object to add to the group')}
          excludedObjectOrGroupNames={names}
          noGroups
          fullWidth
        />
      )}
      <List>
        {names.map((name) => {
          // A name can outlive its object. Its row then has no icon but can still be removed.
          const object = objects.findObject(name);
          return (
            <ListItem
              key={name}
              primaryText={name}
              leftIcon={object && <ListIcon iconSize={24} src={getThumbnail(object.getConfiguration())} />}
              displayRemoveButton={!isObjectListLocked}
              onRemove={() => props.onObjectRemoved(name)}
            />
          );
        })}
      </List>
    </ColumnStack>
  );
}
