/** The arguments that say whose variables a tool reads or writes. */
import type { InitialInstance, VariablesContainer, vnObject } from '@core/library';
import { getObjectByName } from '@editor/project/objects/getObjectByName';
import * as z from 'zod';
import { getInstanceId, getObjectNames, selectInstances } from '../instances/instanceIds';
import { quoteNames, refuse } from '../model/results';
import { scopeArgument } from '../model/scopeArguments';
import { getObjectsOfObjectOrGroup } from '../objects/findObjects';
import type { ResolvedScope } from '../scopes/resolveScope';

export const variableScopeArguments = z.object({
  scope: scopeArgument(
    ['project', 'scene', 'external_layout', 'extension', 'custom_object_variant'],
    'Where the variables are; by default the project, which has the global variables and global objects. An external layout only has those of its instances.',
  ).optional(),
  variable_scope: z.enum(['scene', 'object', 'group', 'instance', 'global']).describe('Whose variables.'),
  object_name: z.string().optional().describe('For "object" and "group".'),
  instance_id: z.string().optional().describe('For "instance": an `id` from `describe_instances`.'),
});

export type VariableScopeArguments = z.output<typeof variableScopeArguments>;

export interface VariableScope {
  /** At least one. */
  containers: VariablesContainer[];
  description: string;
  /** The owners of the variables, or the objects of the instances that own them. */
  objects: vnObject[];
  instances: InitialInstance[];
}

const ofContainer = (container: VariablesContainer, description: string): VariableScope => ({
  containers: [container],
  description,
  objects: [],
  instances: [],
});

/** Throws if the place has no such variables. */
export function resolveVariableScope(scope: ResolvedScope, args: VariableScopeArguments): VariableScope {
  const {
    project,
    label,
    layout,
    externalLayout,
    eventsFunctionsExtension: extension,
    eventsBasedObjectVariant: variant,
  } = scope;
  const kind = args.variable_scope;
  const isOfPlace = kind === 'scene' || kind === 'global';
  if (extension && !variant) {
    if (!isOfPlace)
      refuse(
        `variable_scope "${kind}" is not available in ${label}: use "scene" or "global" (the extension variables).`,
      );
    const container = kind === 'scene' ? extension.getSceneVariables() : extension.getGlobalVariables();
    return ofContainer(container, `${label} ${kind} variables`);
  }
  if (variant && isOfPlace)
    refuse(
      `variable_scope "${kind}" is not available in ${label}: use "object", "group" or "instance" (for the variables of the project, use scope { type: "project" } with variable_scope "global").`,
    );
  if (externalLayout && kind !== 'instance')
    refuse(
      `variable_scope "${kind}" is not available in ${label}: use scope { type: "scene", scene_name: "${layout?.getName()}" }.`,
    );
  if (kind === 'global') return ofContainer(project.getVariables(), 'global');
  if (kind === 'scene')
    return ofContainer(
      layout?.getVariables() ?? refuse('Missing "scene_name" (required for scene variable).'),
      label,
    );
  return kind === 'instance' ? resolveInstances(scope, args) : resolveObjects(scope, args);
}

function resolveInstances(
  scope: ResolvedScope,
  { instance_id, object_name }: VariableScopeArguments,
): VariableScope {
  const { label, initialInstances, globalObjectsContainer } = scope;
  if (!initialInstances) refuse('Missing "scene_name" (required for instance variables).');
  const id =
    instance_id?.trim() ||
    refuse(
      'Missing "instance_id" (required for instance variables) - get it from `describe_instances` (the `id` field of each instance).',
    );
  const instances = selectInstances(initialInstances.instances, [id]).selected;
  const stranger = object_name && instances.findLast((instance) => instance.objectName !== object_name);
  if (stranger)
    refuse(
      `This instance id is not an instance of object "${object_name}": "${id}" (instance of "${stranger.objectName}"). Nothing was changed. Pass the right \`object_name\` (or omit it), or fix the id using \`describe_instances\`.`,
    );
  if (instances.length === 0)
    refuse(
      `No instance with id "${id}" found in ${label}. Nothing was changed. Call \`describe_instances\` to get valid ids (the \`id\` field of each instance).`,
    );
  const names = instances.map((instance) => `"${getInstanceId(instance)}" (${instance.objectName})`);
  // Variants inherit the variables that the default one declares.
  const objectsContainer = scope.eventsBasedObject?.getObjects() ?? scope.objectsContainer;
  return {
    containers: instances.map((instance) => instance.getVariables()),
    description: `instance${names.length > 1 ? 's' : ''} ${names.join(', ')} of ${label}`,
    objects: getObjectNames(instances).flatMap(
      (name) => getObjectByName(globalObjectsContainer, objectsContainer, name) ?? [],
    ),
    instances,
  };
}

function describeMissingObject({ scope, label, objectsContainer }: ResolvedScope, name: string): string {
  if (scope.type === 'scene')
    return `Object or group "${name}" not in ${label}. For a global object, omit scene_name.`;
  if (scope.type === 'project')
    return `Object or group "${name}" not found globally. Did you forget to specify scene_name?`;
  const names = objectsContainer?.objects.map((object) => object.getName()) ?? [];
  return `Object or group "${name}" not found in ${label}. Existing child objects: ${quoteNames(names)}. The custom object itself holds properties, not variables (see \`change_custom_object\`).`;
}

function resolveObjects(scope: ResolvedScope, { object_name: name }: VariableScopeArguments): VariableScope {
  if (!name) refuse('Missing "object_name" (required for an object or group variable).');
  const { objects, group } =
    getObjectsOfObjectOrGroup(scope.objectsContainer, scope.globalObjectsContainer, name) ??
    refuse(describeMissingObject(scope, name));
  if (objects.length === 0) refuse(`Group "${name}" has no object.`);
  return {
    containers: objects.map((object) => object.getVariables()),
    description: `${scope.scope.type === 'project' ? 'global' : scope.label} ${group ? 'group' : 'object'} "${name}"`,
    objects,
    instances: [],
  };
}
