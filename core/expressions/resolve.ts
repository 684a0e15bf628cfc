/*
 * Name resolution for expressions. Validation, completion, refactorings and code generation all use it, so that they
 * agree.
 */
import type { ExpressionMetadata } from '../metadata/ExpressionMetadata';
import { MetadataProvider } from '../metadata/MetadataProvider';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import { Variable } from '../model/variables/Variable';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { CallSyntax, PathSyntax, Syntax } from '../parser/syntax';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { JsPlatform } from '../vocabulary/JsPlatform';

export type ValueKind = 'number' | 'string';

/**
 * Resolves the root of a path: an object or group, whose variable comes next, or the container of a variable, a
 * property or a parameter. Undefined for an unknown name.
 */
export function resolveRoot(
  { name: { name }, steps }: PathSyntax,
  { objects, variables }: ProjectScopedContainers,
): 'object' | VariablesContainer | undefined {
  const container = variables.findContainer(name);
  // An object alone has no value, and no elements either: a variable of its name must be meant.
  if (container && steps[0]?.kind !== 'child') return container;
  return objects.hasObjectOrGroupNamed(name) ? 'object' : container;
}

const { Global, ExtensionGlobal, Scene, ExtensionScene, Parameters, Properties } = VariablesContainer;

/** Where a parameter of a variable type finds its variable; for an undeclared one, where the game will create it. */
export function variablesContainersFor(
  type: string,
  name: string,
  objectName: string,
  { objects, variables }: ProjectScopedContainers,
): readonly VariablesContainer[] {
  const ofSources = (...sources: number[]) =>
    variables.containers.filter(({ sourceType }) => sources.includes(sourceType));
  if (type === 'objectvar') return objects.variablesContainersOf(objectName);
  if (type === 'globalvar') return ofSources(Global, ExtensionGlobal);
  if (type === 'scenevar') return ofSources(Scene, ExtensionScene);
  const declaring = variables.findContainer(name, hiddenSources[type]);
  return declaring ? [declaring] : ofSources(Scene, ExtensionScene);
}

/** Those whose variables a parameter of a variable type takes. */
export function variablesContainersOfferedFor(
  type: string,
  objectName: string,
  containers: ProjectScopedContainers,
): readonly VariablesContainer[] {
  if (!type.startsWith('variable')) return variablesContainersFor(type, '', objectName, containers);
  const hidden = hiddenSources[type] ?? [];
  return containers.variables.containers.filter(({ sourceType }) => !hidden.includes(sourceType));
}

/** The variable-like names that each parameter type excludes. */
const hiddenSources: Readonly<Record<string, readonly number[]>> = {
  variable: [Parameters, Properties],
  variableOrProperty: [Parameters],
};

/** Whether a name can mean a parameter where this type takes the variable itself, or where its value is read. */
export const canMeanParameter = (parameterType = 'variableOrPropertyOrParameter'): boolean =>
  parameterType === 'variableOrPropertyOrParameter';

/** The variable at a path, as far as it is declared. Children of arrays are all like the first one. */
export function findVariable(
  containers: readonly VariablesContainer[],
  path: readonly string[],
): Variable | undefined {
  const [name = '', ...children] = path;
  const root = containers.find((container) => container.has(name))?.find(name);
  return children.reduce<Variable | undefined>(
    (parent, child) =>
      parent?.type === Variable.Array
        ? parent.children[0]
        : parent?.children.find((variable) => variable.name === child),
    root,
  );
}

export interface ResolvedCall {
  /** None when no extension declares it. */
  readonly metadata?: ExpressionMetadata;
  /** The type of the object or behavior that it belongs to; none for free functions. */
  readonly ownerType?: string;
  /** The parameters inside the parentheses. */
  readonly parameters: readonly ParameterMetadata[];
}

/** A number function and a string function can share a name: the expected type wins. */
export function resolveCall(
  call: CalledName,
  wanted: ValueKind,
  containers: ProjectScopedContainers,
): ResolvedCall {
  const ownerType = ownerTypeOf(call, containers);
  const metadata =
    findExpression(call, ownerType, wanted) ??
    findExpression(call, ownerType, wanted === 'number' ? 'string' : 'number');
  const implied = call.behavior ? 2 : call.object ? 1 : 0;
  const parameters = metadata?.parameters.parameters.slice(implied).filter(({ codeOnly }) => !codeOnly) ?? [];
  return { metadata, ownerType, parameters };
}

/** The callee of a call. */
type CalledName = Pick<CallSyntax, 'object' | 'behavior' | 'name'>;

function ownerTypeOf({ object, behavior }: CalledName, { objects }: ProjectScopedContainers) {
  if (!object) return undefined;
  return behavior
    ? objects.getTypeOfBehaviorInObjectOrGroup(object.name, behavior.name, true)
    : objects.getTypeOfObject(object.name);
}

function findExpression(
  { behavior, name: { name } }: CalledName,
  ownerType: string | undefined,
  kind: ValueKind,
): ExpressionMetadata | undefined {
  const platform = JsPlatform.get();
  const provider = MetadataProvider;
  const isNumber = kind === 'number';
  const metadata =
    ownerType === undefined
      ? provider[isNumber ? 'getExpressionMetadata' : 'getStrExpressionMetadata'](platform, name)
      : behavior
        ? provider[isNumber ? 'getBehaviorExpressionMetadata' : 'getBehaviorStrExpressionMetadata'](
            platform,
            ownerType,
            name,
          )
        : provider[isNumber ? 'getObjectExpressionMetadata' : 'getObjectStrExpressionMetadata'](
            platform,
            ownerType,
            name,
          );
  return provider.isBadExpressionMetadata(metadata) ? undefined : metadata;
}

/**
 * Infers the type of a value, where both numbers and strings are accepted: keys in brackets. Variables without a
 * primitive type take the requested type.
 */
export function kindGivenBy(syntax: Syntax, containers: ProjectScopedContainers): ValueKind | undefined {
  switch (syntax.kind) {
    case 'number':
    case 'signed':
      return 'number';
    case 'text':
      return 'string';
    case 'group':
      return kindGivenBy(syntax.value, containers);
    case 'calculation': {
      const kinds = syntax.values.map((value) => kindGivenBy(value, containers));
      return kinds.includes('string') ? 'string' : kinds.find(Boolean);
    }
    case 'call':
      return resolveCall(syntax, 'number', containers).metadata?.returnType;
    case 'path':
      return kindOfVariable(syntax, containers);
    case 'empty':
      return undefined;
  }
}

function kindOfVariable(path: PathSyntax, containers: ProjectScopedContainers): ValueKind | undefined {
  const root = resolveRoot(path, containers);
  if (!root) return undefined;
  const variable =
    root === 'object'
      ? findVariable(containers.objects.variablesContainersOf(path.name.name), namesIn(path).slice(1))
      : findVariable([root], namesIn(path));
  if (variable?.type === Variable.String) return 'string';
  return variable?.type === Variable.Number ? 'number' : undefined;
}

/** The names along a path; empty ones for children that are only known when the game runs. */
export const namesIn = ({ name, steps }: PathSyntax): string[] => [
  name.name,
  ...steps.map((step) =>
    step.kind === 'child' ? step.name.name : step.value.kind === 'text' ? step.value.value : '',
  ),
];
