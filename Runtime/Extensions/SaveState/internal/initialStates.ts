import type { InstanceData, LayerData, ObjectData, VariableData } from '@core/tables/savedFormat';
import { CustomRuntimeObject, Layer, type RuntimeObject, Variable } from '@runtime/engine';
import { type Encoded, FieldWriter, type SavedFields } from '../../internal/savedFields';
import type { InitialState } from './SaveState';

const writer = new FieldWriter(() => undefined);
/** Objects of the same data start alike. */
const known = new WeakMap<ObjectData, InitialState>();

/** Some types complete the data for each instance. */
const getData = ({ container, name, data }: RuntimeObject): ObjectData =>
  container._objects.get(name) ?? data;

/** Makes an object like another one, before events run. It never starts, and joins no scene. */
const makeAnew = (object: RuntimeObject, instance?: InstanceData): RuntimeObject =>
  Reflect.construct(object.constructor, [object.container, getData(object), instance]);

/** What instances of the same object are like before they are placed, and before events run. */
export function getInitialState(object: RuntimeObject): InitialState {
  const data = getData(object);
  let state = known.get(data);
  if (!state) {
    const fresh = makeAnew(object);
    state = {
      persistentUuid: data.persistentUuid,
      type: data.type,
      fields: writer.writeFields(fresh),
      behaviors: Object.fromEntries(
        fresh.behaviors.map((behavior) => [behavior.name, writer.writeFields(behavior)]),
      ),
      placed: fresh instanceof CustomRuntimeObject ? fresh.children.getPlacedInstances() : undefined,
    };
    known.set(data, state);
  }
  return state;
}

/** The same for one that is placed in the editor. */
export const getPlacedState = (object: RuntimeObject, instance: InstanceData): SavedFields =>
  writer.write(makeAnew(object, instance));

export const getInitialFields = ({ container }: Layer, data: LayerData): SavedFields['fields'] =>
  writer.writeFields(new Layer(container, data));

/** Returns undefined for a variable that the project doesn't declare. */
export function getInitialValue(declared: readonly VariableData[] = [], name: string): Encoded | undefined {
  const data = declared.find((variable) => variable.name === name);
  return data && writer.encode(new Variable(data).toObject());
}
