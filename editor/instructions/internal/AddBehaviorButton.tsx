/*
 * Shows a button that opens a dialog for picking a behavior, then attaches the pick to the named
 * object. The button part looks the object up and holds the open flag, and the dialog part is
 * mounted only while that flag is set. The dialog writes in one of two ways: through
 * requireBehaviorOfParameter when the object is a parameter of an extension's function, or
 * straight onto the object otherwise. A finished addition closes the dialog first and then calls
 * onBehaviorAdded.
 */
import type { vnObject } from '@core/library';
import { requireBehaviorOfParameter } from '@editor/extensions/requiredBehaviors';
import { NewBehaviorDialog } from '@editor/objects/behaviors/NewBehaviorDialog';
import { edit } from '@editor/project/edits/edit';
import { addBehaviorToObject, listBehaviorTypes } from '@editor/project/objects/behaviors';
import { editObjectBehaviors } from '@editor/project/objects/objectEdits';
import { useExtensions } from '@editor/workbench/useExtensions';
import { t } from '@foundation/i18n';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { NestedDialogs } from '@ui/dialogs/NestedDialogs';
import { AddIcon } from '@ui/icons/icons';
import { useState } from 'react';
import type { InstructionEditorProps } from '../InstructionEditorProps';
import type { ExtensionEditorCallbacks } from '../parameters/ParameterFieldProps';

interface AddBehaviorButtonProps {
  editor: InstructionEditorProps & ExtensionEditorCallbacks;
  objectName: string;
  onBehaviorAdded: () => void;
}

/** How users reach the instructions of a behavior that the chosen object doesn't have yet. */
export function AddBehaviorButton(props: AddBehaviorButtonProps) {
  const { projectScopedContainersAccessor: accessor } = props.editor;
  const [isOpen, setIsOpen] = useState(false);
  const object = accessor.get().getObjectsContainersList().findObject(props.objectName);
  // Neither for groups, nor for the custom object whose function this is.
  if (!object || (accessor.getScope().eventsBasedObject && props.objectName === 'Object')) return null;
  return (
    <div style={{ flexShrink: 0, paddingTop: 8, textAlign: 'center' }}>
      <RaisedButton
        primary
        icon={<AddIcon />}
        label={t('Add a new behavior to the object')}
        onClick={() => setIsOpen(true)}
      />
      {isOpen && (
        <NestedDialogs>
          <AddBehaviorDialog {...props} object={object} onClose={() => setIsOpen(false)} />
        </NestedDialogs>
      )}
    </div>
  );
}

function AddBehaviorDialog(props: AddBehaviorButtonProps & { object: vnObject; onClose: () => void }) {
  const { editor, object, objectName } = props;
  const { projectScopedContainersAccessor: accessor } = editor;
  const { onCreateNewExtensionWithBehavior } = useExtensions();
  const place = accessor.getScope();
  const { project, eventsFunctionsExtension: extension } = place;
  // The container that declares the name decides this, not the object itself. The result steers
  // both the way of writing and what the dialog offers.
  const isParameter =
    accessor.get().getObjectsContainersList().getObjectsContainerSourceType(objectName) ===
    vn.ObjectsContainer.Function;

  const addBehavior = (type: string, defaultName: string) => {
    // Both conditions are needed: the edit below has to name the extension it changes, so without
    // one in scope the behavior goes onto the object directly.
    if (extension && isParameter) {
      const variableName = edit(
        { kind: 'extensions', place, extensionNames: [extension.getName()], needsCodeRegeneration: true },
        () => requireBehaviorOfParameter(accessor, objectName, type),
        { refactors: true },
      );
      // Runs only when a variable name came back. The callback is optional, so an editor that
      // doesn't supply it just skips this step.
      if (variableName)
        editor.editEventsFunctionParameter?.({ variableName, shouldCreate: false, variableType: null });
    } else {
      // When the edit returns a falsy result, the function stops here: the dialog stays open, no
      // usage is reported and onBehaviorAdded isn't called.
      const target = { kind: 'objects', place, object, isNewTypeUsed: true } as const;
      // The user may decline a second behavior of the same type.
      if (!editObjectBehaviors(target, () => addBehaviorToObject(project, object, type, defaultName))) return;
      usageAnalytics.reportUsage('behavior-added', { type, parentEditor: 'instruction-editor-dialog' });
    }
    props.onClose();
    props.onBehaviorAdded();
  };
  // Cancels the whole instruction editor instead of just closing this dialog, because the work
  // moves on to the new extension. It isn't offered for parameters.
  const createBehavior = () => {
    onCreateNewExtensionWithBehavior(project, object);
    editor.onCancel();
  };

  return (
    <NewBehaviorDialog
      project={project}
      eventsFunctionsExtension={extension}
      objectType={object.getType()}
      objectBehaviorsTypes={listBehaviorTypes(object)}
      isChildObject={!!place.eventsBasedObject && !isParameter}
      shouldShowCapabilityBehaviors={isParameter}
      onChoose={addBehavior}
      onClose={props.onClose}
      onCreateNewExtensionWithBehavior={isParameter ? undefined : createBehavior}
    />
  );
}
