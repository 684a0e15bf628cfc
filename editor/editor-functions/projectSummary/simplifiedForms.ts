/** The compact JSON forms in which agents see objects, groups, layers, instances and variables. */
import type {
  InitialInstancesContainer,
  LayersContainer,
  ObjectGroupsContainer,
  ObjectsContainer,
  ObjectsContainersList,
  Variable,
  VariablesContainer,
  vnObject,
} from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { isCollectionVariable } from '@editor/project/variables';
import { whenSet } from './whenSet';

/**
 * Holds either `value` or `variableChildren`, depending on whether the variable is a collection.
 */
export interface SimplifiedVariable {
  variableName: string;
  type: string;
  value?: string;
  variableChildren?: SimplifiedVariable[];
}

const variableTypeNames: Record<string, string> = {
  string: 'String',
  number: 'Number',
  boolean: 'Boolean',
  structure: 'Structure',
  array: 'Array',
};

/**
 * A type that is missing from the table gives 'unknown', which `getSimplifiedVariable` also uses
 * as the value instead of reading one.
 */
export const getVariableTypeName = (variable: Variable): string =>
  variableTypeNames[vn.Variable.typeAsString(variable.getType())] ?? 'unknown';

/**
 * Calls itself for the children of collections. Children of an array are named by their position,
 * "0", "1" and so on, while those of a structure keep their own name.
 */
export function getSimplifiedVariable(variableName: string, variable: Variable): SimplifiedVariable {
  const type = getVariableTypeName(variable);
  if (isCollectionVariable(variable)) {
    const variableChildren = variable.children.map((child, index) =>
      getSimplifiedVariable(type === 'Array' ? String(index) : child.name, child),
    );
    return { variableName, type, variableChildren };
  }
  if (type === 'Boolean') return { variableName, type, value: variable.getBool() ? 'True' : 'False' };
  return { variableName, type, value: type === 'unknown' ? type : variable.getString() };
}

export const getSimplifiedVariables = ({ variables }: VariablesContainer): SimplifiedVariable[] =>
  variables.map((variable) => getSimplifiedVariable(variable.name, variable));

/**
 * An animation without a name is shown with its index, so that it can still be referred to.
 * Without animations the text is empty, and `whenSet` then leaves the field out.
 */
export function getAnimationNames({ configuration }: vnObject): string {
  const names = mapFor(
    0,
    configuration.getAnimationsCount(),
    (index) =>
      configuration.getAnimationName(index) || `(animation without name, animation index is: ${index})`,
  );
  return names.join(', ');
}

export const getSimplifiedObjectsJson = ({ objects }: ObjectsContainer) =>
  objects.map((object) => ({
    objectName: object.name,
    objectType: object.type,
    ...whenSet({
      behaviors: object.behaviors.map(({ name, type }) => ({ behaviorName: name, behaviorType: type })),
      objectVariables: getSimplifiedVariables(object.variables),
      animationNames: getAnimationNames(object),
    }),
  }));

/**
 * `list` must be able to resolve the groups and their objects: the type, the behaviors and the
 * merged variables of a group are all looked up through it.
 */
export const getSimplifiedObjectGroups = ({ groups }: ObjectGroupsContainer, list: ObjectsContainersList) =>
  groups.map((group) => {
    // This container is made for this call and deleted by hand. Its variables must be turned into
    // plain objects before `delete()`, as it can't be read afterwards.
    const merged = vn.ObjectRefactorer.mergeVariableContainers(list, group);
    const variables = getSimplifiedVariables(merged);
    merged.delete();
    const behaviors = list.getBehaviorsOfObject(group.name, true).items.map((behaviorName) => ({
      behaviorName,
      behaviorType: list.getTypeOfBehaviorInObjectOrGroup(group.name, behaviorName, true),
    }));
    return {
      objectGroupName: group.name,
      objectGroupType: list.getTypeOfObject(group.name),
      objectNames: [...group.objectNames],
      ...whenSet({ behaviors, variables }),
    };
  });

/**
 * The base layer is the one with an empty name. `isBaseLayer` appears on that layer only, since
 * `whenSet` drops `false`. `position` is the place in the container, starting at 0.
 */
export const getSimplifiedLayers = ({ layers }: LayersContainer) =>
  layers.map(({ name }, position) => ({ layerName: name, position, ...whenSet({ isBaseLayer: !name }) }));

const instancesWordings = {
  scene: {
    empty: 'There are no instances of objects placed on the scene - the scene is empty.',
    opening: 'On the scene, there are:',
    closing: 'Inspect instances on the scene to get more details if needed.',
  },
  'custom-object': {
    empty:
      'There are no instances of child objects placed in this variant of the custom object - it is empty.',
    opening: 'In this variant of the custom object, there are:',
    closing: 'Inspect instances of this variant to get more details if needed.',
  },
};

/**
 * Counts instances by layer and object, then writes one block for each layer, in the order of the
 * container. Three coins on the layer "UI" give `- on layer "UI":` followed by `  - 3 Coin`, if
 * the object is called "Coin".
 */
export function getInstancesDescription(
  { instances }: InitialInstancesContainer,
  { layers }: LayersContainer,
  kind: keyof typeof instancesWordings,
): string {
  const countsByLayer = new Map<string, Map<string, number>>();
  for (const { objectName, layer } of instances) {
    // An instance without an object name is not counted, so a scene with nothing else is described
    // as empty.
    if (!objectName) continue;
    const counts = countsByLayer.get(layer) ?? new Map<string, number>();
    // `Map.set` returns the map itself, so this line both raises the count of the object and
    // stores the map of the layer.
    countsByLayer.set(layer, counts.set(objectName, (counts.get(objectName) ?? 0) + 1));
  }
  const { empty, opening, closing } = instancesWordings[kind];
  if (countsByLayer.size === 0) return empty;
  // A layer without instances is listed too, with a line saying so: the agent learns that the
  // layer exists.
  const blocks = layers.flatMap(({ name }) => {
    const lines = Array.from(countsByLayer.get(name) ?? [], ([object, count]) => `  - ${count} ${object}`);
    return [
      name ? `- on layer "${name}":` : '- on base layer:',
      ...(lines.length > 0 ? lines : ['  - Nothing (no instances)']),
    ];
  });
  return [opening, ...blocks, '', closing].join('\n');
}
