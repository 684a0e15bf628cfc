/*
 * Describes the panels of the scene editor in one table, which both displays and their buttons can
 * draw on, and renders a panel by its id. The displays differ in what they take from it: the
 * mosaic uses `title` and `position`, the drawer `drawerTitle`. `Panel` wraps the component in an
 * error boundary of its own, so that a crash stays within that panel.
 */
import type { Command } from '@editor/commands/Command';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import type { MosaicPosition } from '@ui/mosaic/EditorPanesMosaic';
import { type ComponentType, memo } from 'react';
import { sceneCommands } from '../commands';
import type { SceneEditor } from '../model/SceneEditor';
import type { SceneEditorPanelId } from '../model/SceneEditorState';
import { InstancesList } from '../panels/instances/InstancesList';
import { LayersList } from '../panels/layers/LayersList';
import { ObjectGroupsPanel } from '../panels/ObjectGroupsPanel';
import { ObjectsList } from '../panels/objects/ObjectsList';
import { PropertiesPanel } from '../panels/properties/PropertiesPanel';

/**
 * The table is a `Record` over the panel ids, so a new id doesn't compile until it has a
 * definition here.
 */
interface PanelDefinition {
  /** Takes no props: it reads the editor with `useSceneEditor`. */
  Component: ComponentType;
  /**
   * A descriptor and not a finished text: the table is built once when the module loads, and the
   * translation is looked up later. For example, the drawer passes `drawerTitle` to `i18n._` as it
   * renders.
   */
  title: MessageDescriptor;
  /**
   * Separate from `title` because the wording can differ: the instances panel is "Instances List"
   * in a pane and "Instances" in the drawer.
   */
  drawerTitle: MessageDescriptor;
  /** Where it opens when it isn't part of the arrangement yet. */
  position: MosaicPosition;
  /** Tutorials point at the button by this id. */
  buttonId: string;
  /**
   * The two tooltips belong to the same button, which has one command for both directions.
   */
  openTooltip: MessageDescriptor;
  closeTooltip: MessageDescriptor;
  /** Opens and closes it. */
  command: Command<SceneEditor>;
}

/** The panels around the canvas, in the order of their buttons. */
export const sceneEditorPanels: Record<SceneEditorPanelId, PanelDefinition> = {
  'objects-list': {
    Component: ObjectsList,
    title: msg('Objects'),
    drawerTitle: msg('Objects'),
    position: 'right',
    buttonId: 'toolbar-open-objects-panel-button',
    openTooltip: msg('Open Objects Panel'),
    closeTooltip: msg('Close Objects Panel'),
    command: sceneCommands.OPEN_OBJECTS_PANEL,
  },
  'object-groups-list': {
    Component: ObjectGroupsPanel,
    title: msg('Object Groups'),
    drawerTitle: msg('Objects groups'),
    position: 'right',
    buttonId: 'toolbar-open-object-groups-panel-button',
    openTooltip: msg('Open Object Groups Panel'),
    closeTooltip: msg('Close Object Groups Panel'),
    command: sceneCommands.OPEN_OBJECT_GROUPS_PANEL,
  },
  properties: {
    Component: PropertiesPanel,
    title: msg('Properties'),
    drawerTitle: msg('Properties'),
    position: 'left',
    buttonId: 'toolbar-open-properties-panel-button',
    openTooltip: msg('Open Properties Panel'),
    closeTooltip: msg('Close Properties Panel'),
    command: sceneCommands.OPEN_PROPERTIES_PANEL,
  },
  'instances-list': {
    Component: InstancesList,
    title: msg('Instances List'),
    drawerTitle: msg('Instances'),
    position: 'bottom',
    buttonId: 'toolbar-open-instances-list-panel-button',
    openTooltip: msg('Open Instances List Panel'),
    closeTooltip: msg('Close Instances List Panel'),
    command: sceneCommands.TOGGLE_INSTANCES_PANEL,
  },
  'layers-list': {
    Component: LayersList,
    title: msg('Layers'),
    drawerTitle: msg('Layers'),
    position: 'right',
    buttonId: 'toolbar-open-layers-panel-button',
    openTooltip: msg('Open Layers Panel'),
    closeTooltip: msg('Close Layers Panel'),
    command: sceneCommands.TOGGLE_LAYERS_PANEL,
  },
};

/**
 * `Object.keys` returns string keys like these in the order they were written, so moving an entry
 * in the table also reorders `shownPanels` in the mosaic. The cast is needed because its type is
 * just `string[]`.
 */
export const sceneEditorPanelIds = Object.keys(sceneEditorPanels) as SceneEditorPanelId[];

/** Memoized: a panel follows the editor by itself, and not the resizing of panes. */
export const Panel = memo(function Panel({ id }: { id: SceneEditorPanelId }) {
  // The id is the sole prop and a plain string, so the memo holds until another panel is asked
  // for. It also goes into the boundary's scope, which tells errors of different panels apart.
  const { Component, title } = sceneEditorPanels[id];
  return (
    <ErrorBoundary componentTitle={t(title.id)} scope={`scene-editor-${id}`}>
      <Component />
    </ErrorBoundary>
  );
});
