import type {
  EventsBasedObjectVariant,
  ObjectGroup,
  ObjectsContainersList,
  SerializerElement,
  VariablesContainer,
} from '@core/library';
import { refactorWithSteps } from '@editor/project/edits/edit';
import { getChangedNames } from '@editor/project/followVariables';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { mergeVariablesContainers } from '@editor/project/variables';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { t } from '@foundation/i18n';
import {
  type VariablesDialogProps,
  VariablesEditorDialog,
  type VariablesEditorDialogTab,
} from './VariablesEditorDialog';
import { findUsedObjectVariables } from './variablesTabs';

interface ObjectGroupVariablesDialogProps extends VariablesDialogProps {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  objectGroup: ObjectGroup;
}

/** The scope of a custom object has the children of its default variant: those of the others replace them. */
function getObjects(
  accessor: ProjectScopedContainersAccessor,
  variant: EventsBasedObjectVariant | null,
): ObjectsContainersList {
  if (!variant) return accessor.get().getObjectsContainersList();
  const children = variant.getObjects();
  return vn.ObjectsContainersList.makeNewObjectsContainersListForContainers(children, children);
}

/** Gives the edited variables to the members of the group, and makes events and instances follow. */
function applyToMembers(
  accessor: ProjectScopedContainersAccessor,
  variant: EventsBasedObjectVariant | null,
  group: ObjectGroup,
  variables: VariablesContainer,
  snapshot: SerializerElement,
): void {
  const { project, layout, eventsBasedObject } = accessor.getScope();
  const objects = getObjects(accessor, variant);
  const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(snapshot, variables);
  refactorWithSteps(getChangedNames(changeset), () =>
    vn.WholeProjectRefactorer.applyRefactoringForGroupVariablesContainer(
      project,
      objects.getObjectsContainer(0),
      objects.getObjectsContainer(objects.getObjectsContainersCount() - 1),
      (variant ?? layout ?? eventsBasedObject)?.getInitialInstances() ?? new vn.InitialInstancesContainer(),
      variables,
      group,
      changeset,
      snapshot,
    ),
  );
  if (eventsBasedObject && (!variant || variant === eventsBasedObject.getDefaultVariant()))
    for (const objectName of group.getAllObjectsNames().toJSArray())
      vn.ObjectRefactorer.applyChangesToVariants(eventsBasedObject, objectName, changeset);
}

/**
 * A group has no variables of its own: the tab edits a copy of those that its objects have in common. For the children of
 * a custom object, they are those of `variant`, or else of the default one.
 */
export function makeGroupVariablesTab(
  accessor: ProjectScopedContainersAccessor,
  objectGroup: ObjectGroup,
  variant: EventsBasedObjectVariant | null = null,
  // Not freed: the copy is garbage collected with the dialog.
  variables = mergeVariablesContainers(getObjects(accessor, variant), objectGroup),
): VariablesEditorDialogTab {
  const scope = accessor.getScope();
  return {
    id: 'object-group-variables',
    label: '',
    variablesContainer: variables,
    editTarget: { kind: 'objects', place: scope },
    refactor: (snapshot) => applyToMembers(accessor, variant, objectGroup, variables, snapshot),
    getFollowers() {
      const objects = getObjects(accessor, variant);
      const members = objectGroup.objectNames.flatMap((name) => objects.findObject(name) ?? []);
      return [objectGroup, ...members.map((object) => object.getVariables())];
    },
    emptyPlaceholderTitle: t('Add your first object group variable'),
    emptyPlaceholderDescription: t(
      'These variables hold additional information and are available on all objects of the group.',
    ),
    onComputeAllVariableNames: () => findUsedObjectVariables(scope, objectGroup.getName()),
  };
}

/** The copies that panels have shown last. Their undo steps are for them. */
const shownCopies = new WeakMap<ObjectGroup, VariablesContainer>();

/** What the list shows: no value of those that are mixed. */
const describe = (variables: VariablesContainer): string =>
  JSON.stringify(variables.save(), (key, value) => {
    if (key === 'persistentUuid' || key === 'folded') return undefined;
    return value?.hasMixedValues ? { ...value, value: undefined } : value;
  });

/** The same for a panel, which goes on with the last copy as long as the objects have the same variables. */
export function makeGroupVariablesPanel(
  accessor: ProjectScopedContainersAccessor,
  objectGroup: ObjectGroup,
  variant: EventsBasedObjectVariant | null,
): VariablesEditorDialogTab {
  const current = mergeVariablesContainers(getObjects(accessor, variant), objectGroup);
  const shown = shownCopies.get(objectGroup);
  const variables = shown && describe(shown) === describe(current) ? shown : current;
  shownCopies.set(objectGroup, variables);
  return makeGroupVariablesTab(accessor, objectGroup, variant, variables);
}

export function ObjectGroupVariablesDialog({ objectGroup, ...props }: ObjectGroupVariablesDialogProps) {
  const tab = useLazyValue(() => makeGroupVariablesTab(props.projectScopedContainersAccessor, objectGroup));
  return (
    <VariablesEditorDialog
      {...props}
      id="object-group-variables-dialog"
      title={t('{0} variables', { 0: objectGroup.getName() })}
      helpPagePath="/all-features/variables/object-variables"
      tabs={[tab]}
      objectName={objectGroup.getName()}
    />
  );
}
