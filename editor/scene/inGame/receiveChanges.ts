/** Applies what users did in the in-game editor. The game runs the project's own code: nothing it sends is trusted. */
import type { InitialInstance } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import { edit } from '@editor/project/edits/edit';
import type { StepCompanion } from '@editor/project/edits/History';
import { SafeExtractor } from '@foundation/SafeExtractor';
import type { SceneEditor } from '../model/SceneEditor';
import { findObject } from '../model/SceneTarget';
import { recordAddedInstances } from '../operations/addInstances';
import { editObjectInPropertiesPanel, setSelectedInstances } from '../operations/selection';

export function readNumber(record: unknown, key: string): number | null {
  const value = SafeExtractor.extractNumberProperty(record, key);
  return Number.isFinite(value) ? value : null;
}

function applyDefaultSize(instance: InitialInstance, record: unknown): void {
  instance.setDefaultWidth(readNumber(record, 'defaultWidth') ?? 0);
  instance.setDefaultHeight(readNumber(record, 'defaultHeight') ?? 0);
  instance.setDefaultDepth(readNumber(record, 'defaultDepth') ?? 0);
}

function applyTransform(instance: InitialInstance, record: unknown): void {
  const read = (key: string) => readNumber(record, key);
  instance.setX(read('x') ?? instance.getX());
  instance.setY(read('y') ?? instance.getY());
  instance.setZ(read('z') ?? instance.getZ());
  instance.setAngle(read('angle') ?? instance.getAngle());
  instance.setRotationX(read('rotationX') ?? instance.getRotationX());
  instance.setRotationY(read('rotationY') ?? instance.getRotationY());
  instance.setHasCustomSize(SafeExtractor.extractBooleanProperty(record, 'customSize') ?? false);
  if (instance.hasCustomSize()) {
    instance.setCustomWidth(read('width') ?? 0);
    instance.setCustomHeight(read('height') ?? 0);
  }
  const depth = read('depth');
  instance.setHasCustomDepth(depth !== null);
  if (depth !== null) instance.setCustomDepth(depth);
  applyDefaultSize(instance, record);
}

export function receiveInstanceChanges(
  editor: SceneEditor,
  payload: unknown,
  companions?: readonly StepCompanion[],
): void {
  const { target } = editor;
  const container = target.initialInstances;
  const byUuid = new Map(container.instances.map((instance) => [instance.persistentUuid, instance]));
  const getUuid = (record: unknown) => SafeExtractor.extractStringProperty(record, 'persistentUuid') ?? '';
  const getRecords = (key: string) => SafeExtractor.extractArrayProperty(payload, key) ?? [];
  const find = (key: string) =>
    new Map(
      getRecords(key).flatMap((record) => {
        const instance = byUuid.get(getUuid(record));
        return instance?.isAlive ? [[instance, record] as const] : [];
      }),
    );

  const updated = find('updatedInstances');
  const update = () => {
    for (const [instance, record] of updated) applyTransform(instance, record);
  };
  if (updated.size > 0)
    editor.editInstances(update, { type: 'EDIT', changed: [...updated.keys()], companions });

  const removed = find('removedInstances');
  const remove = () => container.removeInstances((instance) => removed.has(instance));
  if (removed.size > 0) editor.editInstances(remove, { type: 'DELETE', changed: [] });

  const added = getRecords('addedInstances').flatMap((record) => {
    const name = SafeExtractor.extractStringProperty(record, 'name') ?? '';
    if (!findObject(target, name) || byUuid.has(getUuid(record))) return [];
    const instance = container.insertNewInitialInstance();
    instance.load(record as JsonRecord, target.project);
    byUuid.set(instance.persistentUuid, instance);
    return [instance];
  });
  if (added.length > 0) recordAddedInstances(editor, added);

  const selected = find('selectedInstances');
  for (const [instance, record] of selected) applyDefaultSize(instance, record);
  if (!SafeExtractor.extractBooleanProperty(payload, 'isSendingBackSelectionForDefaultSize'))
    setSelectedInstances(editor, [...selected.keys()]);

  const objectNameToEdit = SafeExtractor.extractStringProperty(payload, 'objectNameToEdit');
  if (objectNameToEdit) editObjectInPropertiesPanel(editor, objectNameToEdit);
}

/** Returns how to undo it, for the step of the instance whose size the object gets. */
export function receiveObjectPropertiesChanges(
  { target }: SceneEditor,
  payload: unknown,
): StepCompanion | undefined {
  const object = findObject(target, SafeExtractor.extractStringProperty(payload, 'objectName') ?? '');
  if (!object) return undefined;
  let others = Object.entries(SafeExtractor.extractObjectProperty(payload, 'properties') ?? {});
  const swap = () => {
    if (!object.isAlive) return;
    const configuration = object.getConfiguration();
    const properties = configuration.getProperties();
    others = others.filter(
      ([name, value]) => typeof value === 'string' && configuration.updateProperty(name, value),
    );
    if (others.length > 0) edit({ kind: 'objects', place: target, object });
    others = others.flatMap(([name]) =>
      properties.has(name) ? [[name, properties.get(name).getValue()]] : [],
    );
  };
  swap();
  return others.length > 0 ? { undo: swap, redo: swap } : undefined;
}
