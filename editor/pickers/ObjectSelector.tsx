/*
 * Lets the user pick an object or group by name, from a list on touch screens and from a text
 * field with suggestions elsewhere. On each render the choices are built anew from the containers
 * in scope, narrowed by the filter props. The current value is then checked, first for the
 * behaviors that it needs and then for being among the choices. The value itself belongs to the
 * parent, and the component keeps only whether the field has been left.
 */
import type { ObjectConfiguration, ObjectsContainersList, Project } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { enumerateObjectsAndGroups } from '@editor/project/objects/enumerateObjects';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { AutocompleteField, type AutocompleteFieldHandle } from '@ui/fields/AutocompleteField';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { isSeparator, type Suggestion } from '@ui/fields/suggestions';
import { ListIcon } from '@ui/lists/ListIcon';
import { useAutofocusAllowed } from '@ui/window/useScreenType';
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { useObjectThumbnails } from './useObjectThumbnails';

interface ObjectFilter {
  /** Empty for any type. */
  allowedObjectType?: string;
  noGroups?: boolean;
  /** Objects that lack one are not offered. */
  requiredCapabilitiesBehaviorTypes?: readonly string[];
  excludedObjectOrGroupNames?: readonly string[];
  /**
   * Keeps just the objects whose type is an events-based object of the project. Groups aren't
   * affected.
   */
  requireCustomObject?: boolean;
}

export type ObjectSelectorHandle = Pick<AutocompleteFieldHandle, 'focus'>;

export interface ObjectSelectorProps extends ObjectFilter {
  value: string;
  onChange: (name: string) => void;
  /** Called in place of `onChange` when a suggestion is picked. */
  onChoose?: (name: string) => void;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** Objects that lack one are offered, with an error: the user can add the behavior. */
  requiredVisibleBehaviorTypes?: readonly string[];
  errorTextIfInvalid?: string;
  hintText?: MessageDescriptor;
  floatingLabelText?: ReactNode;
  helperMarkdownText?: string | null;
  margin?: 'none' | 'dense';
  fullWidth?: boolean;
  id?: string;
  /** Renders nothing. */
  disabled?: boolean;
  onRequestClose?: () => void;
  onApply?: () => void;
  ref?: Ref<ObjectSelectorHandle>;
}

/** The objects, then a separator and the groups. */
function getObjectsAndGroupsChoices(
  project: Project,
  objectsContainersList: ObjectsContainersList,
  filter: ObjectFilter,
  getThumbnail: (configuration: ObjectConfiguration) => string,
): Suggestion[] {
  // `||` rather than `??`, so that an empty type also means no restriction.
  const { allObjectsList, allGroupsList } = enumerateObjectsAndGroups(
    objectsContainersList,
    filter.allowedObjectType || undefined,
    filter.requiredCapabilitiesBehaviorTypes,
  );
  const toChoice = (name: string) => ({ text: name, value: name });
  // Used for objects and groups alike, so an excluded name disappears from both.
  const isOffered = ({ value }: { value: string }) => !filter.excludedObjectOrGroupNames?.includes(value);
  const objects = allObjectsList
    .filter(({ object }) => !filter.requireCustomObject || project.hasEventsBasedObject(object.getType()))
    .map(({ object }) => ({
      ...toChoice(object.getName()),
      // The thumbnail is looked up when the icon is rendered, not while the list is built.
      renderIcon: () => <ListIcon iconSize={24} src={getThumbnail(object.getConfiguration())} />,
    }))
    .filter(isOffered);
  const groups = filter.noGroups
    ? []
    : allGroupsList.map(({ group }) => toChoice(group.getName())).filter(isOffered);
  // The separator comes only with groups, so the list never ends in a bare one.
  return groups.length > 0 ? [...objects, { type: 'separator' }, ...groups] : objects;
}

function getBehaviorsError(objects: ObjectsContainersList, props: ObjectSelectorProps): string | null {
  // An unknown name is no matter of behaviors; null lets the caller go on to `errorTextIfInvalid`.
  if (!objects.hasObjectOrGroupNamed(props.value)) return null;
  const isMissing = (type: string) =>
    objects.getBehaviorNamesInObjectOrGroup(props.value, type, true).size() === 0;
  // Comes before the visible behaviors, since a missing capability rules the object out and naming
  // behaviors to add would not help.
  if (props.requiredCapabilitiesBehaviorTypes?.some(isMissing))
    return t("This object exists, but can't be used here.");
  // Falls back to the raw type when the behavior has no full name.
  const missingNames = (props.requiredVisibleBehaviorTypes ?? [])
    .filter(isMissing)
    .map((type) => vn.MetadataProvider.getBehaviorMetadata(vn.JsPlatform.get(), type).getFullName() || type);
  return missingNames.length > 0
    ? t('This object misses some behaviors: {0}', { 0: missingNames.join(', ') })
    : null;
}

/** Chooses an object or a group of a scope by its name. */
export function ObjectSelector(props: ObjectSelectorProps) {
  const { value, onChange, onChoose, onApply, hintText = msg('Choose an object') } = props;
  const { project } = props.projectScopedContainersAccessor.getScope();
  const getThumbnail = useObjectThumbnails(project);
  // The suggestions read their object when they are shown.
  useEditRevision(['objects', 'objectGroups', 'extensions']);
  // Never goes back to false while the component is mounted, so a field emptied later shows its
  // error at once.
  const [wasLeft, setWasLeft] = useState(false);
  const isTouchScreen = !useAutofocusAllowed();
  const field = useRef<ObjectSelectorHandle | null>(null);
  const setField = (handle: ObjectSelectorHandle | null) => {
    field.current = handle;
  };
  // Reads `field.current` at the time of the call, so the parent's handle reaches whichever of the
  // two fields is mounted.
  useImperativeHandle(props.ref, () => ({ focus: (options) => field.current?.focus(options) }));
  // Has to stay below the hooks, because React needs them called in the same order on each render,
  // disabled or not.
  if (props.disabled) return null;

  const objects = props.projectScopedContainersAccessor.get().getObjectsContainersList();
  const choices = getObjectsAndGroupsChoices(project, objects, props, getThumbnail);
  // What is still to be chosen is no mistake yet.
  const isAwaited = value === '' && !wasLeft;
  // A behavior error wins over the general one. An empty value shows nothing until the first blur
  // and `errorTextIfInvalid` afterwards, unless it is a choice. An existing object that the filter
  // leaves out also gets `errorTextIfInvalid`, as it isn't among the choices.
  const errorText =
    getBehaviorsError(objects, props) ??
    (isAwaited || choices.some(({ text }) => text === value) ? undefined : props.errorTextIfInvalid);
  const { id, margin, fullWidth, floatingLabelText } = props;
  // The helper text gives way to an error, so the two never show together.
  const helperMarkdownText = errorText ? null : props.helperMarkdownText;
  // Shared by both kinds of field, so that they validate and report a blur in the same way.
  const common = {
    ref: setField,
    id,
    margin,
    fullWidth,
    floatingLabelText,
    helperMarkdownText,
    errorText,
    value,
    onBlur: () => setWasLeft(true),
  };

  // A native list needs no on-screen keyboard.
  if (isTouchScreen)
    return (
      <SelectField
        {...common}
        translatableHintText={hintText}
        onChange={(_event, _index, name) => {
          // Picking from the list is a complete choice, so all three callbacks run, with
          // `onChange` first so that the parent has the new name before `onApply`.
          onChange(name);
          onChoose?.(name);
          onApply?.();
        }}
      >
        {choices.map((choice) =>
          isSeparator(choice) ? (
            <SelectOption key="-groups" value="-groups" label={msg('Groups')} disabled />
          ) : (
            <SelectOption key={choice.value} value={choice.value!} label={choice.value!} shouldNotTranslate />
          ),
        )}
      </SelectField>
    );
  // Typing can pass through names that don't exist yet, so here the field is given the callbacks
  // separately and decides when to call each.
  return (
    <AutocompleteField
      {...common}
      hintText={hintText}
      completesTypedText
      dataSource={choices}
      onChange={onChange}
      onChoose={onChoose}
      onRequestClose={props.onRequestClose}
      onApply={onApply}
    />
  );
}
