import { kindGivenBy, variablesContainersFor } from '../expressions/resolve';
import type { PathStep, PathSyntax, Syntax } from '../parser/syntax';
import { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import { type CodePlace, sourcesOf } from './CodePlace';
import { pathCode, valueCode } from './expressions';
import { textCode } from './javaScript';
import { firstInstanceCode, type ObjectSource } from './objects';
import type { NamedValue } from './Surroundings';

interface WrittenPath {
  /** The text of the whole expression. */
  readonly text: string;
  readonly root: PathSyntax;
}

/** What a path means where a parameter of some type takes it. */
export function findValueOf(
  { text, root: path }: WrittenPath,
  type: string,
  place: CodePlace,
  objectName = '',
): NamedValue {
  const { name } = path.name;
  if (type === 'objectvar') {
    const { code, isCertain } = findInstance(objectName, place);
    const variable = (instance: string) =>
      objectVariableCode(instance, objectName, { text, root: path }, place);
    return {
      kind: 'variable',
      code: isCertain ? variable(code) : `(${variable(`${code}?`)} ?? new vnrt.Variable())`,
    };
  }
  const { script } = place.code;
  const [container] = variablesContainersFor(type, name, objectName, place.scope.containers);
  if (!container?.has(name)) script.report(new ProjectDiagnostic(ProjectDiagnostic.UndeclaredVariable, name));
  // Undeclared ones are only created in scenes: functions can't reach any.
  if (!container)
    return { kind: 'variable', code: `new vnrt.Variable()${childrenCode(text, path.steps, place)}` };
  const value = script.surroundings.findValue(container, name, place.code);
  return value.kind === 'variable'
    ? { kind: 'variable', code: value.code + childrenCode(text, path.steps, place) }
    : value;
}

/** A variable of an instance. The path starts with the variable. */
export function objectVariableCode(
  instance: string,
  objectName: string,
  { text, root: { name, steps } }: WrittenPath,
  place: CodePlace,
): string {
  const containers = place.scope.containers.objects.variablesContainersOf(objectName);
  if (!containers.every((container) => container.has(name.name)))
    place.code.script.report(
      new ProjectDiagnostic(ProjectDiagnostic.UndeclaredVariable, name.name, '', objectName),
    );
  return `${instance}.getVariables().get(${textCode(name.name)})${childrenCode(text, steps, place)}`;
}

function childrenCode(text: string, steps: readonly PathStep[], place: CodePlace): string {
  return steps
    .map((step) => {
      if (step.kind === 'child') return `.getChild(${textCode(step.name.name)})`;
      const root = ungrouped(step.value);
      const kind = kindGivenBy(root, place.scope.containers);
      // Only the running game knows whether a variable holds a name or a position: loops store names in numbers, too.
      if (kind !== 'string' && root.kind === 'path')
        return `.getChild(${pathCode(text, root, 'key', place)})`;
      const key = valueCode({ text, root }, kind ?? 'number', place);
      return kind === 'string' ? `.getChild(${key})` : `.getChildAt(${key})`;
    })
    .join('');
}
const ungrouped = (syntax: Syntax): Syntax => (syntax.kind === 'group' ? ungrouped(syntax.value) : syntax);

export interface Instance {
  readonly code: string;
  /** There always is one. */
  readonly isCertain: boolean;
}

/** The instance that a name of an object or a group means: the current one, or else the first that is picked. */
export function findInstance(objectName: string, place: CodePlace): Instance {
  const sources = sourcesOf(objectName, place);
  const { current } = place;
  if (current && isAmong(current.sources, sources)) return { code: current.instance, isCertain: true };
  return { code: firstInstanceCode(place.code, sources), isCertain: false };
}
const isAmong = (some: readonly ObjectSource[], all: readonly ObjectSource[]) =>
  some.every((source) => all.includes(source));
