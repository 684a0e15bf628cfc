/*
 * Edits one or more variables containers in place, each in its own tab, and lets the user keep or
 * cancel the result. The cancelable editor holds a serialized snapshot of each container. Apply
 * walks through the tabs, compares each container with its snapshot to plan the refactoring, hands
 * that to the editor, and then reports the selected and the created variable to the caller. A
 * variable that was requested for creation is inserted after the snapshots exist, and the list
 * waits for it. The last selected node id is shared between the list, the tab switch and Apply.
 */
import type { Project, SerializerElement, Variable, VariablesContainer } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { useSerializableObjectsCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { followVariables, getChangedNames } from '@editor/project/followVariables';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { getRootVariableName, insertNewVariable } from '@editor/project/variables';
import { HotReloadPreviewButton } from '@editor/workbench/HotReloadPreviewButton';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Column } from '@ui/layout/Column';
import { Tabs } from '@ui/layout/Tabs';
import { TutorialHints } from '@ui/status/TutorialHints';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import {
  getNodeIdFromVariableName,
  getVariableNameFromNodeId,
  isInheritedNodeId,
  type VariableNodeId,
} from '../tree/nodeIds';
import { VariablesList, type VariablesListContent } from '../VariablesList';

export interface VariablesEditorDialogTab extends VariablesListContent {
  /**
   * Has to be unique among the tabs of a dialog: it is the key of the snapshot, so a second tab
   * with the same id would replace the first in the map.
   */
  id: string;
  /**
   * Shown when there are at least two tabs; a dialog with a single tab can pass an empty one.
   */
  label: ReactNode;
  /** What Apply edits, when the variables are part of an event, an instance or an object. */
  editTarget?: EditTarget;
  /** That of the undo step, if the target has a history. */
  changeContext?: unknown;
  /** Replaces the usual refactoring on Apply. The snapshot holds the variables as they were. */
  refactor?(snapshot: SerializerElement): void;
  /** What else the dialog needs until it is closed: tools neither change nor delete it. */
  getFollowers?(): object[];
}

export interface InitiallySelectedVariable {
  /** As written in expressions. */
  variableName: string;
  /**
   * Without it, the name is just selected in the list and nothing is inserted.
   */
  shouldCreate?: boolean;
  /**
   * Null and undefined alike leave the choice of type to insertNewVariable.
   */
  variableType?: 'number' | 'string' | 'boolean' | null;
}

/** What the dialogs that are built on `VariablesEditorDialog` pass on to it. */
export interface VariablesDialogProps {
  project: Project;
  initiallySelectedVariable?: InitiallySelectedVariable | null;
  isListLocked?: boolean;
  /** Called after the variables were restored. */
  onCancel(): void;
  /**
   * Called after the edit, with the dotted name of the variable that was selected last, and the name that the requested
   * variable has now if it was created.
   */
  onApply(selectedVariableName: string | null, createdVariableName: string | null): void;
}

interface VariablesEditorDialogProps extends VariablesDialogProps {
  id?: string;
  title: ReactNode;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  tabs: readonly VariablesEditorDialogTab[];
  /**
   * Read on the first render only; after that the user's choice of tab counts.
   */
  initiallyOpenTabId?: string;
  helpPagePath?: string | null;
  /** Called after Apply. */
  onEditObjectVariables?(): void;
  /** The object or group whose variables these are. */
  objectName?: string | null;
}

/** Edits containers of variables. On Apply, the rest of the project follows their renames and new types. */
export function VariablesEditorDialog(props: VariablesEditorDialogProps) {
  const {
    tabs,
    projectScopedContainersAccessor,
    initiallySelectedVariable,
    helpPagePath,
    onEditObjectVariables,
  } = props;
  // A tab without a target of its own edits its container as a whole. The same rule serves the
  // start of the edit and Apply, so both describe the target alike.
  const getTarget = ({ editTarget, variablesContainer: variables }: VariablesEditorDialogTab): EditTarget =>
    editTarget ?? { kind: 'variables', place: projectScopedContainersAccessor.getScope(), variables };
  // Containers are registered under their tab ids, which is how the snapshots are found again
  // later. Persistent identifiers are requested as well, so that a variable can be recognised
  // after a rename.
  const editor = useSerializableObjectsCancelableEditor({
    serializableObjects: new Map(tabs.map((tab) => [tab.id, tab.variablesContainer])),
    targets: tabs.map(getTarget),
    ensurePersistentUuids: true,
    onCancel: props.onCancel,
    getFollowers: () => tabs.flatMap((tab) => tab.getFollowers?.() ?? []),
  });
  const [tabId, setTabId] = useState(props.initiallyOpenTabId);
  // An undefined or unknown id opens the first tab. With no tabs at all this is undefined, and the
  // dialog shows no list.
  const tab = tabs.find(({ id }) => id === tabId) ?? tabs[0];
  const { isMobile } = useWindowSize();
  // Kept in a ref because nothing on screen depends on it: selecting a row need not render the
  // dialog again.
  const lastSelectedId = useRef<VariableNodeId | null>(null);
  // Set when the requested variable is created. It closes over the container, so it still works
  // after a switch to another tab.
  const findCreatedVariable = useRef<() => Variable | undefined>(undefined);

  /** Undefined until the requested variable has been created, after the snapshots were taken. */
  const [initialName, setInitialName] = useState(
    initiallySelectedVariable?.shouldCreate ? undefined : (initiallySelectedVariable?.variableName ?? null),
  );
  // The check of lastSelectedId keeps a repeated run of the effect from inserting a second
  // variable, since the first run sets it.
  const createRequestedVariable = useStableCallback(() => {
    if (!tab || !initiallySelectedVariable?.shouldCreate || lastSelectedId.current !== null) return;
    const { variablesContainer: container, inheritedVariablesContainer = null } = tab;
    const { variableName, variableType } = initiallySelectedVariable;
    // Just the root of the requested name is created. If that root is empty, 'Variable' goes
    // through getSafeName instead.
    const rootName = vn.Project.getSafeName(getRootVariableName(variableName) || 'Variable');
    // The index container.count() puts it at the end: in a container of 3 variables, it gets index
    // 3. The returned name is used from here on, not rootName.
    const { name, variable } = insertNewVariable(
      container,
      rootName,
      null,
      container.count(),
      inheritedVariablesContainer,
      variableType ?? undefined,
    );
    // The insertion happens outside the list, so the editor has to be told about it here.
    editor.notifyOfMinorChange();
    // Undoing a rename creates the variable anew, with the same identifier.
    variable.ensurePersistentUuids();
    const { persistentUuid } = variable;
    // Looks the variable up at each call instead of keeping a reference, so it finds the current
    // object under its current name. If the variable was deleted, the result is undefined and
    // onApply gets null.
    findCreatedVariable.current = () =>
      container.variables.find((candidate) => candidate.persistentUuid === persistentUuid);
    // Makes the new variable count as selected even if the user applies without touching the list.
    lastSelectedId.current = getNodeIdFromVariableName(name);
    setInitialName(name);
  });
  // A layout effect runs before the browser paints, so the dialog isn't seen without its list
  // first.
  useLayoutEffect(createRequestedVariable, [createRequestedVariable]);

  // Rekeys the snapshots from tab ids to containers, for the list to compare with. Tabs that have
  // no snapshot are left out.
  function getFormerVariables(): Map<VariablesContainer, SerializerElement> {
    const snapshots = editor.getOriginalContentSerializedElements();
    return new Map(
      tabs.flatMap(({ id, variablesContainer }) => {
        const snapshot = snapshots.get(id);
        return snapshot ? [[variablesContainer, snapshot]] : [];
      }),
    );
  }

  function apply() {
    // Goes through the tabs that aren't open too, as the user may have edited them before
    // switching.
    for (const edited of tabs) {
      const { variablesContainer: variables, changeContext } = edited;
      const snapshot = editor.getOriginalContentSerializedElements().get(edited.id);
      // Without a snapshot there is nothing to compare with, and a container that is no longer
      // alive must not be read. Such a tab is skipped and the others are still applied.
      if (!snapshot || !variables.isAlive) continue;
      const { refactor, refactors } = planRefactoring(props, edited, snapshot);
      editor.applyChanges(getTarget(edited), refactor, { refactors, changeContext });
    }
    // The id belongs to the open tab. An inherited id is looked up in the inherited container, any
    // other in the tab's own; with no selection or no container, the name is null.
    const nodeId = lastSelectedId.current;
    const container =
      nodeId && isInheritedNodeId(nodeId) ? tab?.inheritedVariablesContainer : tab?.variablesContainer;
    // Comes after the loop, so the caller sees the project with the edits of the tabs applied.
    props.onApply(
      nodeId !== null && container ? getVariableNameFromNodeId(nodeId, container) : null,
      findCreatedVariable.current?.()?.name ?? null,
    );
  }

  return (
    <Dialog
      open
      id={props.id}
      title={props.title}
      fullHeight
      flexBody
      onRequestClose={editor.onCancelChanges}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={editor.onCancelChanges} />,
        <DialogPrimaryButton key="apply" id="apply-button" primary label={t('Apply')} onClick={apply} />,
      ]}
      secondaryActions={[
        onEditObjectVariables && (
          <FlatButton
            key="object"
            label={t('Edit Object Variables')}
            onClick={() => {
              // Applied first, so that the edits made here are in place when the caller moves on
              // to the object.
              apply();
              onEditObjectVariables();
            }}
          />
        ),
        <HotReloadPreviewButton key="preview" />,
        helpPagePath && <HelpButton key="help" helpPagePath={helpPagePath} />,
      ]}
      fixedContent={
        tab &&
        tabs.length > 1 && (
          <Tabs
            value={tab.id}
            options={tabs.map(({ id, label }) => ({ id, value: id, label }))}
            variant={isMobile ? 'scrollable' : undefined}
            onChange={(id) => {
              // Node ids are resolved against the container of the open tab. If the old id were
              // kept, Apply would look it up in the wrong container.
              lastSelectedId.current = null;
              setTabId(id);
            }}
          />
        )
      }
    >
      {tab && initialName !== undefined && (
        <Column key={tab.id} id={tab.id} noMargin expand useFullHeight noOverflowParent>
          {tab.variablesContainer.isAlive && tab.variablesContainer.count() > 0 && (
            <TutorialHints tutorialIds={['intro-variables']} />
          )}
          <VariablesList
            {...tab}
            // Until Apply, nothing but the container is edited.
            editTarget={undefined}
            formerVariables={getFormerVariables()}
            projectScopedContainersAccessor={projectScopedContainersAccessor}
            areObjectVariables={!!props.objectName || !!tab.inheritedVariablesContainer}
            initiallySelectedVariableName={initialName}
            helpPagePath={helpPagePath}
            isListLocked={props.isListLocked}
            onSelectedVariableChange={(nodeIds) => {
              // With several rows selected, the last id of the list counts; an empty selection
              // gives null.
              lastSelectedId.current = nodeIds.at(-1) ?? null;
            }}
          />
        </Column>
      )}
    </Dialog>
  );
}

/**
 * Picks how the project follows one tab's edits. A refactor of the tab itself takes precedence and
 * is reported as refactoring whatever has changed. Otherwise a changeset between the snapshot and
 * the edited container decides. The work itself is returned as a callback, for applyChanges to
 * receive.
 */
function planRefactoring(
  { project }: VariablesEditorDialogProps,
  { variablesContainer: container, inheritedVariablesContainer, refactor }: VariablesEditorDialogTab,
  snapshot: SerializerElement,
): { refactor?(): void; refactors: boolean } {
  if (refactor) return { refactors: true, refactor: () => refactor(snapshot) };
  // Nothing refers to the variables of an instance.
  if (inheritedVariablesContainer) return { refactors: false };
  // Computed at once, while the callback below is still to be run; both use the same changeset.
  const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(snapshot, container);
  return {
    refactors: getChangedNames(changeset).length > 0,
    // Handed over even if no names have changed; `refactors` is false then.
    refactor: () => followVariables(project, container, changeset, snapshot),
  };
}
