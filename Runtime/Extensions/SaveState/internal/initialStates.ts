import type { LayerData, ObjectData, VariableData } from '@core/tables/savedFormat';
import { Layer, type RuntimeObject, Variable } from '@runtime/engine';
import { type Encoded, FieldWriter, type SavedFields } from '../../internal/savedFields';
import type { InitialState } from './SaveState';

const writer = new FieldWriter(() => undefined);
/** Objects of the same data start alike. */
const known = new WeakMap<ObjectData, InitialState>();

/** What instances of the same object are like before they are placed, and before events run. */
export function getInitialState(object: RuntimeObject): InitialState {
  // Some types complete the data for each instance.
  const data = object.container._objects.get(object.name) ?? object.data;
  let state = known.get(data);
  if (!state) {
    // It never starts, and joins no scene.
    const fresh: RuntimeObject = Reflect.construct(object.constructor, [object.container, data]);
    state = {
      persistentUuid: data.persistentUuid,
      type: data.type,
      fields: writer.writeFields(fresh),
      behaviors: Object.fromEntries(
        fresh.behaviors.map((behavior) => [behavior.name, writer.writeFields(behavior)]),
      ),
    };
    known.set(data, state);
  }
  return state;
}

export const getInitialFields = ({ container }: Layer, data: LayerData): SavedFields['fields'] =>
  writer.writeFields(new Layer(container, data));

/** Returns undefined for a variable that the project doesn't declare. */
export function getInitialValue(declared: readonly VariableData[] = [], name: string): Encoded | undefined {
  const data = declared.find((variable) => variable.name === name);
  return data && writer.encode(new Variable(data).toObject());
}
