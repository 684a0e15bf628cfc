/*
 * Defines what the three panes contain for the current selection, for both the docked and the
 * stacked display. The central pane shows an events sheet, an entity editor or a hint, and the
 * parameters pane follows with the matching configuration. The panes reach each other through the
 * refs in the context, for example to scroll to a property that was picked in the other one.
 * makePanes wraps them in descriptions that vary only with the kind of selection.
 */
import { EventsSheet } from '@editor/events-sheet/EventsSheet';
import {
  type ExtensionScope,
  getEntity,
  isLifecycleFunctionName,
} from '@editor/extensions/edits/ExtensionScope';
import { msg, t } from '@foundation/i18n';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import type { EditorMosaicPane } from '@ui/mosaic/EditorPanesMosaic';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { EventsBasedEntityEditor } from '../configuration/EventsBasedEntityEditor';
import { EventsFunctionConfigurationEditor } from '../configuration/EventsFunctionConfigurationEditor';
import { PropertyListEditor } from '../configuration/PropertyListEditor';
import { EventsFunctionsList } from '../functionsList/EventsFunctionsList';
import { useExtensionEditor, useSelection, useSelectionAccessor } from '../model/useExtensionEditor';
import { ExtensionSettingsIcon, ExtensionSettingsToolbar } from './ExtensionSettingsToolbar';
import { usePanes } from './PanesContext';

/**
 * These ids are also the node names in the docked layout and the editor names in the stacked
 * navigator, so a rename must reach all of them.
 */
export type PaneId = 'functions-list' | 'events-sheet' | 'parameters';

function CentralPane() {
  const editor = useExtensionEditor();
  const panes = usePanes();
  const selection = useSelection();
  const accessor = useSelectionAccessor();
  const { eventsFunction } = selection;
  const entity = getEntity(selection);

  // The function is tested before the entity because a function of a behavior comes with both. Its
  // events are shown then, and the entity only adds the way to open the properties dialog. For a
  // lifecycle function no parameter editing is offered. The refs are read inside the callbacks,
  // since the other pane may mount later than this one.
  if (eventsFunction)
    return (
      <EventsSheet
        ref={panes.eventsSheet}
        events={eventsFunction.getEvents()}
        projectScopedContainersAccessor={accessor}
        isActive={panes.isActive}
        onOpenSettings={() => editor.openDialog({ name: 'options' })}
        settingsIcon={<ExtensionSettingsIcon fontSize="small" />}
        editEventsFunctionParameter={
          isLifecycleFunctionName(selection, eventsFunction.getName())
            ? undefined
            : (request) => panes.functionConfiguration.current?.editEventsFunctionParameter(request)
        }
        openEventsBasedEntityPropertyEditorDialog={
          entity ? (request) => editor.openDialog({ name: 'properties', request }) : undefined
        }
      />
    );
  // The events sheet gets its settings button through props, so the toolbar is added only here.
  // The key mounts a new entity editor for another entity, so no local state carries over from the
  // previous one.
  return (
    <>
      <ExtensionSettingsToolbar />
      {entity ? (
        <EventsBasedEntityEditor
          key={entity.ptr}
          ref={panes.entityEditor}
          projectScopedContainersAccessor={accessor}
          onFocusProperty={(...property) => panes.propertyList.current?.setSelectedProperty(...property)}
          onOpenCustomObjectEditor={editor.openSelectedObjectEditor}
        />
      ) : (
        <CenteredEmptyMessage>
          {t('Choose a function, or a function of a behavior, to edit its events.')}
        </CenteredEmptyMessage>
      )}
    </>
  );
}

function ParametersPane() {
  const { functionConfiguration, entityEditor, propertyList } = usePanes();
  const selection = useSelection();
  const accessor = useSelectionAccessor();

  // Same order of tests as in the central pane, so both panes describe the same item.
  if (selection.eventsFunction)
    return (
      <EventsFunctionConfigurationEditor
        ref={functionConfiguration}
        projectScopedContainersAccessor={accessor}
      />
    );
  // Both callbacks scroll the entity editor in the central pane; without a mounted one they do
  // nothing.
  if (getEntity(selection))
    return (
      <PropertyListEditor
        ref={propertyList}
        projectScopedContainersAccessor={accessor}
        onOpenConfiguration={() => entityEditor.current?.scrollToConfiguration()}
        onOpenProperty={(...property) => entityEditor.current?.scrollToProperty(...property)}
      />
    );
  return (
    <CenteredEmptyMessage>
      {t('Choose a function, or a function of a behavior, to set the parameters that it accepts.')}
    </CenteredEmptyMessage>
  );
}

type SelectionKind = 'function' | 'behavior' | 'object' | 'none';

/**
 * Returns the innermost item that is selected. A selection with both a behavior and one of its
 * functions gives 'function', and one with neither function, behavior nor object gives 'none'.
 */
export function getSelectionKind(selection: ExtensionScope): SelectionKind {
  if (selection.eventsFunction) return 'function';
  if (selection.eventsBasedBehavior) return 'behavior';
  return selection.eventsBasedObject ? 'object' : 'none';
}

/**
 * An undefined title also removes the title bar of the central pane, so for a function or an empty
 * selection it shows none.
 */
const centralTitles = {
  behavior: msg('Behavior Configuration'),
  object: msg('Object Configuration'),
  function: undefined,
  none: undefined,
};

/**
 * Takes the kind and not the selection, so that a caller can keep the result while the kind stays
 * the same. The components read the selection themselves through hooks, which keeps their content
 * current.
 */
export const makePanes = (
  kind: SelectionKind,
): Record<PaneId, EditorMosaicPane & { noSoftKeyboardAvoidance?: boolean }> => ({
  'functions-list': {
    title: msg('Functions'),
    toolbarControls: [],
    // The list has an error boundary of its own, so an error thrown while rendering it does not
    // take the other panes down.
    renderEditor: () => (
      <ErrorBoundary componentTitle={t('Functions list')} scope="extension-editor-functions-list">
        <EventsFunctionsList />
      </ErrorBoundary>
    ),
  },
  'events-sheet': {
    title: centralTitles[kind],
    noTitleBar: !centralTitles[kind],
    toolbarControls: [],
    noSoftKeyboardAvoidance: true,
    renderEditor: () => <CentralPane />,
  },
  parameters: {
    title: kind === 'function' ? msg('Function Configuration') : msg('Properties'),
    toolbarControls: [],
    renderEditor: () => <ParametersPane />,
  },
});
