/*
 * Renders the four tabs of the object editor, which change the object directly but leave the rest
 * of the project alone until Apply. Work that must reach instances or events, such as a moved
 * animation or a renamed effect, is queued with `draft.refactorOnApply` and runs in the order it
 * was queued. If the dialog is cancelled, the queue is never run. Actions that lead out of the
 * dialog first settle the draft, by applying it or by leaving it, and then navigate.
 */
import type { InitialInstance, LayersContainer } from '@core/library';
import { edit, refactorWithSteps } from '@editor/project/edits/edit';
import {
  getInstancesWithAnimation,
  moveAnimationOfInstances,
  removeAnimationFromInstances,
  renameObjectEffect,
} from '@editor/project/objects/objectRenaming';
import { findUsedObjectVariables } from '@editor/variables/dialogs/variablesTabs';
import { VariablesList } from '@editor/variables/VariablesList';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useWorkbench } from '@editor/workbench/Workbench';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { Column } from '@ui/layout/Column';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { TutorialHints } from '@ui/status/TutorialHints';
import { Suspense, useEffect } from 'react';
import { BehaviorsEditor } from '../../behaviors/BehaviorsEditor';
import type { ObjectEditorConfiguration } from '../../editors/ObjectsEditorService';
import { EffectsList } from '../../effects/EffectsList';
import type { ObjectDraft, ObjectDraftOptions } from './useObjectDraft';

/**
 * What the dialog passes on to its tabs. A lock flag that is left out means unlocked, and each
 * flag affects only its own list or field.
 */
export interface ObjectTabOptions extends ObjectDraftOptions {
  layersContainer: LayersContainer;
  isBehaviorListLocked?: boolean;
  isVariableListLocked?: boolean;
  isEffectListLocked?: boolean;
  isNameLocked?: boolean;
}

export interface ObjectTabProps extends ObjectTabOptions {
  draft: ObjectDraft;
  configuration: ObjectEditorConfiguration;
}

/**
 * Hosts the editor component that belongs to the object's type. Animation changes are queued one
 * by one, because each index refers to the list as it was at that moment: replaying them in
 * another order would point instances at the wrong animation. The instances are collected when the
 * queue runs, not when the animation is moved.
 */
export function PropertiesTab({ object, place, draft, configuration, ...props }: ObjectTabProps) {
  const navigation = useNavigation();
  // The object is changed in place, which React cannot notice, so the tab has to be rendered again
  // by hand.
  const forceUpdate = useForceUpdate();
  // The component and the cast come from the same configuration, so the editor receives the
  // object's configuration as the type it works with.
  const { component: Editor, castToObjectType } = configuration;
  /** They store which animation they show by its place in the list, as do those that undo brings back. */
  const changeInstances = (change: (instances: InitialInstance[]) => void) =>
    draft.refactorOnApply(() =>
      refactorWithSteps(['animation'], () =>
        change(getInstancesWithAnimation({ ...place, object }, place.eventsBasedObjectVariant)),
      ),
    );
  // Passed as a function so that the type's editor decides where the name field appears. The text
  // is committed on blur. `draft.setName` ignores blank or unchanged text and validates the rest,
  // so the name shown afterwards can differ from what was typed.
  const renderObjectNameField = () => (
    <SemiControlledTextField
      id="object-name"
      fullWidth
      commitOnBlur
      floatingLabelFixed
      floatingLabelText={t('Object name')}
      translatableHintText={msg('Object Name')}
      autoFocus="desktop"
      disabled={props.isNameLocked}
      value={draft.name}
      onFocus={({ target }) => target.select()}
      onChange={draft.setName}
    />
  );
  return (
    <Suspense fallback={<LoadingPlaceholder />}>
      <Editor
        objectConfiguration={castToObjectType(object.getConfiguration())}
        project={place.project}
        layout={place.layout ?? null}
        eventsFunctionsExtension={place.eventsFunctionsExtension ?? null}
        eventsBasedObject={place.eventsBasedObject ?? null}
        object={object}
        objectName={draft.name}
        projectScopedContainersAccessor={props.projectScopedContainersAccessor}
        renderObjectNameField={renderObjectNameField}
        refactorOnApply={draft.refactorOnApply}
        onAnimationRemoved={(index) =>
          changeInstances((instances) => removeAnimationFromInstances(instances, index))
        }
        onAnimationMoved={(from, to) =>
          changeInstances((instances) => moveAnimationOfInstances(instances, from, to))
        }
        onSizeUpdated={forceUpdate}
        onObjectUpdated={() => {
          // The editor has already changed the object, so this edit carries no change of its own
          // and only announces the target.
          edit(draft.editTarget);
          forceUpdate();
        }}
        onOpenEventBasedObjectEditor={(...names) => {
          // Applying comes first: it keeps the changes and closes the dialog before the other
          // editor opens.
          draft.apply();
          navigation.onOpenEventBasedObjectEditor(...names);
        }}
        onOpenEventBasedObjectVariantEditor={(...names) => {
          draft.apply();
          navigation.onOpenEventBasedObjectVariantEditor(...names);
        }}
      />
    </Suspense>
  );
}

/**
 * Lists the behaviors of the object. The two ways out treat the draft differently: opening a
 * behavior's events gives up the changes, while creating an extension applies them.
 */
export function BehaviorsTab({ object, place, draft, ...props }: ObjectTabProps) {
  const { navigation, extensions } = useWorkbench();
  const { showConfirmation } = useAlertDialogs();
  // The empty dependency list reports the usage once per mounting, not on every render.
  useEffect(() => {
    usageAnalytics.reportUsage('behaviors-editor-shown', { parentEditor: 'object-editor-dialog' });
  }, []);

  async function openBehaviorEvents(extensionName: string, behaviorName: string): Promise<void> {
    // The question is asked only if there is something to lose. Without unsaved changes the first
    // operand is true and no dialog appears.
    const canLeave =
      !draft.hasUnsavedChanges() ||
      (await showConfirmation({
        title: msg('Discard changes and open events'),
        message: msg(
          "You've made some changes here. Are you sure you want to discard them and open the behavior events?",
        ),
        confirmButtonLabel: msg('Yes, discard my changes'),
        dismissButtonLabel: msg('Stay there'),
      }));
    if (!canLeave) return;
    // Unlike Cancel, leaving does not call `onCancel`, so an object that was just created stays in
    // the project. It is awaited so that the changes are discarded before the events open.
    await draft.leave();
    navigation.openBehaviorEvents(extensionName, behaviorName);
  }

  return (
    <BehaviorsEditor
      place={place}
      objects={[object]}
      layersContainer={props.layersContainer}
      projectScopedContainersAccessor={props.projectScopedContainersAccessor}
      isListLocked={!!props.isBehaviorListLocked}
      openBehaviorEvents={openBehaviorEvents}
      onCreateNewExtensionWithBehavior={(project) => {
        // The new extension is created for this object, so the changes are applied first and are
        // not left pending in a closed dialog.
        draft.apply();
        extensions.onCreateNewExtensionWithBehavior(project, object);
      }}
    />
  );
}

export function VariablesTab({ object, projectScopedContainersAccessor, ...props }: ObjectTabProps) {
  const variables = object.getVariables();
  // Looks up the object by the name it has in the project, not by `draft.name`. A name typed in
  // the dialog reaches the events only on Apply, so until then they still use the old one. The
  // search runs when the list asks for it, and the callback keeps its identity between renders.
  const findUsedNames = useStableCallback(() =>
    findUsedObjectVariables(projectScopedContainersAccessor.getScope(), object.getName()),
  );
  return (
    <Column noMargin expand useFullHeight noOverflowParent>
      {variables.count() > 0 && <TutorialHints tutorialIds={['intro-variables']} />}
      <VariablesList
        projectScopedContainersAccessor={projectScopedContainersAccessor}
        variablesContainer={variables}
        areObjectVariables
        emptyPlaceholderTitle={t('Add your first object variable')}
        emptyPlaceholderDescription={t('These variables hold additional information on an object.')}
        helpPagePath="/all-features/variables/object-variables"
        onComputeAllVariableNames={findUsedNames}
        isListLocked={props.isVariableListLocked}
      />
    </Column>
  );
}

/**
 * Each effect rename is queued with its names. Renaming A to B and then B to C therefore replays
 * as two steps, the second finding what the first left. A queued rename is also enough to make
 * Apply update the events.
 */
export const EffectsTab = ({ object, place, draft, ...props }: ObjectTabProps) => (
  <EffectsList
    effectsContainer={object.getEffects()}
    editTarget={draft.editTarget}
    layerRenderingType="2d"
    projectScopedContainersAccessor={props.projectScopedContainersAccessor}
    isListLocked={props.isEffectListLocked}
    onEffectsRenamed={(...names) =>
      draft.refactorOnApply(() => renameObjectEffect({ ...place, object }, ...names))
    }
  />
);
