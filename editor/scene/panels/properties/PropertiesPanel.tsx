/*
 * Decides which properties editor fills the side panel and gives the panel its title.
 * LatestSelectionProperties reads the selection from the scene editor's state, bundles it, and
 * hands SelectionProperties a copy that lags by one frame, or the current one when something in
 * the copy was deleted. SelectionProperties then tests the kinds in turn and falls back to the
 * variant, then to the scene. Each editor it picks is wrapped by guard, whose key decides when
 * React mounts a fresh panel.
 */
import type { InitialInstance, Layer, ObjectGroup } from '@core/library';
import { afterFrame } from '@foundation/afterFrame';
import { t } from '@foundation/i18n';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { Surface } from '@ui/layout/Surface';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { memo, type ReactNode, startTransition, useEffect, useMemo, useState } from 'react';
import type { SceneEditorState } from '../../model/SceneEditorState';
import { useSceneEditor, useSceneEditorState, useSelectedInstances } from '../../model/useSceneEditor';
import { getObjectsAmong, getSelectedObjects } from '../../operations/selection';
import { InstancePropertiesEditor } from './instances/InstancePropertiesEditor';
import { CompactLayerPropertiesEditor } from './LayerPropertiesEditor';
import { CompactObjectGroupPropertiesEditor } from './objects/ObjectGroupPropertiesEditor';
import { ObjectPropertiesEditor } from './objects/ObjectPropertiesEditor';
import { CompactScenePropertiesEditor } from './ScenePropertiesEditor';
import { CompactEventsBasedObjectVariantPropertiesEditor } from './VariantPropertiesEditor';

/** Shows the properties of what was selected last, or else of the scene or variant. */
export const PropertiesPanel = () => (
  <Surface
    background="dark"
    square
    style={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0, minHeight: 0 }}
  >
    <LatestSelectionProperties />
  </Surface>
);

/**
 * The count is read from the editor and not from the hooks, so the hooks are there to render the
 * title again when the selection changes. With three objects selected the title is "3 objects
 * selected"; with one it is looked up by kind.
 */
export function PropertiesPanelTitle() {
  const editor = useSceneEditor();
  const kind = useSceneEditorState((state) => state.lastSelectionType);
  // The result is not used: the subscription renders this title again when objects are added to or
  // taken from the selection while the kind stays "object".
  useSceneEditorState((state) => state.selectedObjectFolderOrObjectsWithContext);
  const count = getSelectedObjects(editor).length;
  if (kind === 'object' && count > 1)
    return t('{0, plural, one {# object selected} other {# objects selected}}', { 0: count });
  return {
    instance: t('Instance properties'),
    object: t('Object properties'),
    layer: t('Layer properties'),
    objectGroup: t('Object group properties'),
  }[kind];
}

/** Each shown item gets a panel of its own, with its own scroll position. */
const guard = (key: string | number, scope: string, title: string, panel: ReactNode) => (
  <ErrorBoundary key={`${scope} ${key}`} componentTitle={title} scope={`scene-editor-${scope}-properties`}>
    {panel}
  </ErrorBoundary>
);

/** The canvas shows a new selection first: the panel is rendered after that frame, and skips what changed again. */
function useValueAfterFrame<Value>(value: Value): Value {
  const [shown, setShown] = useState(value);
  // What afterFrame returns serves as the effect's cleanup, which React runs before the next value
  // is scheduled and on unmount.
  useEffect(() => afterFrame(() => startTransition(() => setShown(value))), [value]);
  return shown;
}

function LatestSelectionProperties() {
  const instances = useSelectedInstances();
  const kind = useSceneEditorState((state) => state.lastSelectionType);
  const items = useSceneEditorState((state) => state.selectedObjectFolderOrObjectsWithContext);
  const layer = useSceneEditorState((state) => state.selectedLayer);
  const group = useSceneEditorState((state) => state.selectedObjectGroup);
  // The memo keeps one object as long as its five parts are the same. A new object on each render
  // would run the effect of useValueAfterFrame again, whose state change would render again,
  // without end.
  const selection = useMemo(
    () => ({ instances, kind, items, layer, group }),
    [instances, kind, items, layer, group],
  );
  const shown = useValueAfterFrame(selection);
  const parts = [
    ...shown.instances,
    ...shown.items.map((item) => item.objectFolderOrObject),
    shown.layer,
    shown.group,
  ];
  // The delayed copy may still hold something deleted since, and reading it would fail, so the
  // current selection is shown at once. A null layer or group gives undefined here, which does not
  // count as deleted.
  const isAnyDeleted = parts.some((part) => part?.isAlive === false);
  return <SelectionProperties {...(isAnyDeleted ? selection : shown)} />;
}

interface SelectionPropertiesProps {
  instances: readonly InitialInstance[];
  kind: SceneEditorState['lastSelectionType'];
  items: SceneEditorState['selectedObjectFolderOrObjectsWithContext'];
  layer: Layer | null;
  group: ObjectGroup | null;
}

/**
 * While the delayed copy is unchanged its five fields are identical, so memo skips this costly
 * part during the first render after a selection change.
 */
const SelectionProperties = memo(function SelectionProperties(props: SelectionPropertiesProps) {
  const { instances, kind, items, layer, group } = props;
  const editor = useSceneEditor();
  const { layout, eventsBasedObject, eventsBasedObjectVariant: variant } = editor.target;

  // The key joins the first instance and the count: going from one instance to three mounts a new
  // panel, while swapping the second of three keeps the current one.
  if (kind === 'instance' && instances[0])
    return guard(
      `${instances[0].ptr} ${instances.length}`,
      'instance',
      t('Instance properties'),
      <InstancePropertiesEditor instances={instances} />,
    );
  if (kind === 'object' && items.length > 0) {
    const objects = getObjectsAmong(items);
    const [object] = objects;
    // The count of items is tested, not that of objects, because items can be folders: an object
    // picked together with a folder gets the message instead of its editor.
    if (object && items.length === 1)
      return guard(object.ptr, 'object', t('Object properties'), <ObjectPropertiesEditor object={object} />);
    return (
      <CenteredEmptyMessage>
        {object
          ? t('{0, plural, one {# object selected.} other {# objects selected.}}', { 0: objects.length })
          : t('Folder selected. No properties to display.')}
      </CenteredEmptyMessage>
    );
  }
  if (kind === 'objectGroup' && group)
    return guard(
      group.ptr,
      'object-group',
      t('Object group properties'),
      <CompactObjectGroupPropertiesEditor group={group} />,
    );
  // The key is constant, so choosing another layer updates the mounted panel instead of replacing
  // it.
  if (kind === 'layer' && layer)
    return guard('any', 'layer', t('Layer properties'), <CompactLayerPropertiesEditor layer={layer} />);
  // Reached when nothing is selected, and also when the last kind has no item left, such as
  // "layer" with a null layer.
  if (eventsBasedObject && variant?.isAlive)
    return guard(
      variant.ptr,
      'events-based-object-variant',
      t('Custom object variant properties'),
      <CompactEventsBasedObjectVariantPropertiesEditor
        eventsBasedObject={eventsBasedObject}
        variant={variant}
      />,
    );
  // Without a living scene this gives undefined or false, which React renders as nothing.
  return (
    layout?.isAlive &&
    guard(layout.ptr, 'scene', t('Scene properties'), <CompactScenePropertiesEditor scene={layout} />)
  );
});
