/*
 * Puts the property editor and the list of properties side by side, or one at a time in a small
 * window, and keeps both on the same property. That property is remembered in a ref, which
 * outlives the editors as they mount and unmount. Choosing one on either side updates the ref and
 * moves the other side through its handle. An editor that mounts later catches up from the ref. A
 * request to open or create a property is answered once, when the dialog mounts.
 */
import { addProperty, getPropertyLists } from '@editor/extensions/edits/properties';
import type { VariableEditorRequest } from '@editor/instructions/parameters/ParameterFieldProps';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import Divider from '@mui/material/Divider';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { AddIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { EditorNavigator } from '@ui/layout/EditorNavigator';
import { useWindowSize } from '@ui/window/useWindowSize';
import { List } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { EventsBasedEntityEditor, type EventsBasedEntityEditorHandle } from './EventsBasedEntityEditor';
import { behaviorHelpPagePath, objectHelpPagePath } from './internal/entityForms';
import { PropertyListEditor, type PropertyListEditorHandle } from './PropertyListEditor';

const ListIcon = outlineIcon(List);
/**
 * Translates the type of a requested variable to that of a property: a request for a boolean
 * creates a "Boolean" property.
 */
const propertyTypesByVariableType = { number: 'Number', string: 'String', boolean: 'Boolean' };

interface EventsBasedEntityPropertiesDialogProps {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  initiallySelectedProperty: VariableEditorRequest | null;
  onOpenCustomObjectEditor(): void;
  onClose(): void;
}

/** The properties of a behavior or object, above the events of one of its functions. */
export function EventsBasedEntityPropertiesDialog(props: EventsBasedEntityPropertiesDialogProps) {
  const { projectScopedContainersAccessor: accessor, onClose } = props;
  const { isMobile } = useWindowSize();
  // In state: the editors mount later than the dialog, and one at a time in a small window.
  const [editor, setEditor] = useState<EventsBasedEntityEditorHandle | null>(null);
  // Null while the list isn't mounted, so calls to it are optional, like those to the editor.
  const [list, setList] = useState<PropertyListEditorHandle | null>(null);
  // The property that both sides show, or null when none was chosen or the configuration was
  // opened. A change of it renders nothing, so whoever sets it also has to move the other side.
  const current = useRef<{ name: string; isShared: boolean; shouldFocus?: boolean } | null>(null);

  // Brings whichever sides are mounted to the current property. After an addition, shouldFocus is
  // true and the editor focuses the property. Otherwise it only scrolls there.
  const showCurrent = useStableCallback(() => {
    if (!current.current) return;
    const { name, isShared, shouldFocus } = current.current;
    list?.setSelectedProperty(name, isShared);
    editor?.[shouldFocus ? 'focusOnProperty' : 'scrollToProperty'](name, isShared);
  });

  function add(name?: string, type?: string): void {
    // Goes to the first list, that of the entity itself, which is why isShared is false below.
    const property = addProperty(getPropertyLists(accessor)[0], { name, type });
    // The name is read back from the property, as the button in the dialog gives none. In a small
    // window the list may be the only one mounted: shouldFocus then waits here until the editor
    // mounts.
    current.current = { name: property.getName(), isShared: false, shouldFocus: true };
    showCurrent();
  }

  const answerRequest = useStableCallback(() => {
    // A current property means that the request was already answered. Without this check, an
    // effect that runs twice, as in React's strict mode, would create a second property.
    if (!props.initiallySelectedProperty || current.current) return;
    const { variableName, variableType, shouldCreate } = props.initiallySelectedProperty;
    // A request without a type creates a "Number" property.
    if (shouldCreate) add(variableName, propertyTypesByVariableType[variableType ?? 'number']);
    else current.current = { name: variableName, isShared: false };
  });
  // Stands before the next effect, because effects run in order: the request has to fill the ref
  // before it is shown.
  useEffect(() => answerRequest(), []);
  // Runs again when a side mounts and hands over its handle, for example after switching to the
  // list in a small window.
  useEffect(() => showCurrent(), [editor, list]);

  const renderEditor = () => (
    <EventsBasedEntityEditor
      ref={setEditor}
      projectScopedContainersAccessor={accessor}
      shouldHideAddPropertyButton
      onOpenCustomObjectEditor={props.onOpenCustomObjectEditor}
      onFocusProperty={(name, isShared) => {
        // Only the list follows. The editor already has the focus on this property, and scrolling
        // it would move it under the user.
        current.current = { name, isShared };
        list?.setSelectedProperty(name, isShared);
      }}
    />
  );
  const renderList = () => (
    <PropertyListEditor
      ref={setList}
      projectScopedContainersAccessor={accessor}
      onOpenConfiguration={() => {
        // Forgotten, or an editor that mounts later would scroll away from the configuration to
        // the last property.
        current.current = null;
        editor?.scrollToConfiguration();
      }}
      onOpenProperty={(name, isShared) => {
        // Without shouldFocus: opening from the list scrolls to the property but leaves the focus
        // alone.
        current.current = { name, isShared };
        editor?.scrollToProperty(name, isShared);
      }}
    />
  );

  return (
    <Dialog
      open
      id="properties-editor-dialog"
      title={t('Properties')}
      fullHeight
      flexBody
      onRequestClose={onClose}
      onApply={onClose}
      actions={[<FlatButton key="close" id="close-button" label={t('Close')} onClick={onClose} />]}
      secondaryActions={[
        <HelpButton
          key="help"
          helpPagePath={accessor.getScope().eventsBasedBehavior ? behaviorHelpPagePath : objectHelpPagePath}
        />,
        <RaisedButton
          key="add"
          primary
          icon={<AddIcon />}
          label={t('Add a property')}
          onClick={() => add()}
        />,
      ]}
    >
      {isMobile ? (
        <EditorNavigator
          initialEditorName="property-editor"
          editors={{ 'property-editor': { renderEditor }, 'property-list': { renderEditor: renderList } }}
          transitions={{
            'property-editor': {
              nextEditor: 'property-list',
              nextLabel: t('Property list'),
              nextIcon: <ListIcon />,
            },
            'property-list': { previousEditor: 'property-editor' },
          }}
        />
      ) : (
        <>
          <div style={{ display: 'flex', flex: 2, minWidth: 0 }}>{renderEditor()}</div>
          <Divider orientation="vertical" flexItem />
          <div style={{ display: 'flex', flex: 1, minWidth: 0 }}>{renderList()}</div>
        </>
      )}
    </Dialog>
  );
}
