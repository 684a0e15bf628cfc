/*
 * Shows the panes in a navigator and moves between them as the selection changes or the user goes
 * back and forth. The selection leads: an effect opens the pane that fits it. The transitions then
 * depend on whether a function or an entity is selected. Going back to the list changes the
 * selection too, which runs the effect again.
 */
import { getEntity } from '@editor/extensions/edits/ExtensionScope';
import { t } from '@foundation/i18n';
import { CheckIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { EditorNavigator, type EditorNavigatorHandle } from '@ui/layout/EditorNavigator';
import { SlidersHorizontal } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { select } from '../model/selection';
import { useExtensionEditor, useSelection } from '../model/useExtensionEditor';
import { ExtensionSettingsToolbar } from './ExtensionSettingsToolbar';
import { usePanes } from './PanesContext';
import { getSelectionKind, makePanes, type PaneId } from './panes';

const ParametersIcon = outlineIcon(SlidersHorizontal);
/** In milliseconds: the entity editor is mounted by then. */
const scrollDelay = 100;

/** For small windows: one pane at a time. */
export function StackedPanes() {
  const editor = useExtensionEditor();
  const { propertyList, entityEditor } = usePanes();
  // Follows the navigator through onEditorChanged and serves only to decide on the toolbar. The
  // initial value must match initialEditorName.
  const [shownPane, setShownPane] = useState<PaneId>('functions-list');
  const navigator = useRef<EditorNavigatorHandle<PaneId>>(null);
  const selection = useSelection();

  // A function with events opens on its sheet, and one with 0 events on its parameters, which are
  // then set first. A behavior or object opens on the central pane, and a selection with neither
  // returns to the list.
  useEffect(() => {
    const { eventsFunction } = selection;
    if (eventsFunction)
      navigator.current?.openEditor(
        eventsFunction.getEvents().getEventsCount() > 0 ? 'events-sheet' : 'parameters',
      );
    else navigator.current?.openEditor(getEntity(selection) ? 'events-sheet' : 'functions-list');
  }, [selection]);

  // Selects the extension's own scope before returning, so the item that was open is not left
  // selected behind the list.
  const backToList = (): PaneId => {
    select(editor, editor.scope);
    return 'functions-list';
  };
  // Leads from the property list to the entity editor and scrolls to the same property. The
  // selected property is read at once, while the list is still mounted; the scroll waits for the
  // other pane. If that editor is not there when the timer fires, nothing happens.
  const backToEntity = (): PaneId => {
    const property = propertyList.current?.getSelectedProperty();
    if (property)
      setTimeout(
        () => entityEditor.current?.scrollToProperty(property.propertyName, property.isSharedProperties),
        scrollDelay,
      );
    return 'events-sheet';
  };

  // From the parameters of a function the way on is forward to its events, whereas from a property
  // list it is back to the entity.
  return (
    <>
      {/* The central pane has a toolbar of its own. */}
      {shownPane !== 'events-sheet' && <ExtensionSettingsToolbar />}
      <EditorNavigator<PaneId>
        ref={navigator}
        editors={makePanes(getSelectionKind(selection))}
        initialEditorName="functions-list"
        onEditorChanged={setShownPane}
        transitions={{
          'events-sheet': {
            previousEditor: backToList,
            nextEditor: 'parameters',
            nextLabel: selection.eventsFunction ? t('Parameters') : t('Property list'),
            nextIcon: <ParametersIcon />,
          },
          parameters: selection.eventsFunction
            ? {
                nextEditor: 'events-sheet',
                nextLabel: t('Validate these parameters'),
                nextIcon: <CheckIcon />,
              }
            : { previousEditor: backToEntity },
        }}
      />
    </>
  );
}
