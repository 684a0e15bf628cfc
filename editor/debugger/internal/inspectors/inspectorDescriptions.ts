/*
 * Turns dumped game data into a tree of entries to inspect: the global variables, then the scenes,
 * each with its variables and its objects' instances. Scenes and objects are described at once,
 * instances when their object is first asked for them. Each id extends its parent's id and ends
 * with a slash, and findInspector relies on that to walk down from the roots by prefix. Paths
 * follow the nesting of the dump instead, so an instance's path can differ from one dump to the
 * next while its id stays.
 */
import { t } from '@foundation/i18n';
import type { ComponentType } from 'react';
import { getAtPath, getEntriesAtPath, isObject, type Path } from './dump';
import {
  type InspectorProps,
  RuntimeObjectInspector,
  RuntimeSceneInspector,
  VariablesContainerInspector,
} from './inspectors';

/** Something in a dump that can be inspected. */
export interface InspectorDescription {
  /** Starts with the id of its parent. An instance keeps its id when others are deleted, unlike its path. */
  id: string;
  label: string;
  /** From the root of the dump. */
  path: Path;
  Inspector?: ComponentType<InspectorProps>;
  initiallyOpen?: boolean;
  /** Lazy: an object may have thousands of instances. */
  getSubInspectors?(): InspectorDescription[];
}

/** Computes its members on demand: of thousands of instances, only a few are on the screen. */
class InstanceDescription implements InspectorDescription {
  readonly Inspector = RuntimeObjectInspector;

  constructor(
    private readonly objectId: string,
    private readonly objectPath: Path,
    private readonly index: number,
    private readonly instanceId: unknown,
  ) {}

  get label(): string {
    return `#${this.instanceId}`;
  }
  get id(): string {
    return `${this.objectId}${this.label}/`;
  }
  /**
   * The index is the position in the dumped list, holes included, so that the path leads to the
   * same instance in the dump.
   */
  get path(): Path {
    return [...this.objectPath, String(this.index)];
  }
}

function describeObject(
  parent: InspectorDescription,
  name: string,
  instances: unknown[],
): InspectorDescription {
  const id = `${parent.id}${name}/`;
  const path = [...parent.path, 'items', name];
  // Kept after the first call, so that later calls return the same array instead of describing the
  // instances again.
  let described: InspectorDescription[] | undefined;
  const describeInstances = () =>
    instances
      .map(
        (instance, index) => isObject(instance) && new InstanceDescription(id, path, index, instance['id']),
      )
      .filter((description) => description !== false);
  return {
    id,
    path,
    label: `${name} (${instances.filter(isObject).length})`,
    getSubInspectors: () => (described ??= describeInstances()),
  };
}

function describeScene(index: string, scene: unknown): InspectorDescription {
  const id = `scenes/${index}/`;
  const path = ['_sceneStack', '_stack', index];
  const instances: InspectorDescription = {
    id: `${id}instances/`,
    label: t('Instances'),
    path: [...path, '_instances'],
    initiallyOpen: true,
    // `objects` is declared below because describing them needs `instances` as their parent. It is
    // read when this function is called, after both exist.
    getSubInspectors: () => objects,
  };
  const objects = getEntriesAtPath(scene, ['_instances', 'items']).flatMap(([name, list]) =>
    Array.isArray(list) ? describeObject(instances, name, list) : [],
  );
  const variables = {
    id: `${id}variables/`,
    label: t('Scene variables'),
    path: [...path, '_variables'],
    Inspector: VariablesContainerInspector,
  };
  return {
    id,
    path,
    label: String(getAtPath(scene, ['_name'])),
    Inspector: RuntimeSceneInspector,
    initiallyOpen: true,
    getSubInspectors: () => [variables, instances],
  };
}

export function getInspectorDescriptions(gameData: unknown): InspectorDescription[] {
  if (!gameData) return [];
  const path = ['_sceneStack', '_stack'];
  const scenes = getEntriesAtPath(gameData, path).map(([index, scene]) => describeScene(index, scene));
  return [
    {
      id: 'variables/',
      label: t('Global variables'),
      path: ['_variables'],
      Inspector: VariablesContainerInspector,
    },
    { id: 'scenes/', label: t('Scenes'), path, initiallyOpen: true, getSubInspectors: () => scenes },
  ];
}

export function findInspector(
  inspectors: InspectorDescription[],
  id: string | null,
): InspectorDescription | undefined {
  // The slash at the end of ids keeps scenes/1/ from matching scenes/10/. A null id matches
  // nothing, so the result is undefined.
  const around = inspectors.find((inspector) => id?.startsWith(inspector.id));
  return !around || around.id === id ? around : findInspector(around.getSubInspectors?.() ?? [], id);
}
