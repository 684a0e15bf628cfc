import { resolveCall, resolveRoot, type ValueKind } from '../expressions/resolve';
import type { CallSyntax, ParsedExpression, PathSyntax, Syntax } from '../parser/syntax';
import { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import { isCapability } from '../tables/capabilities';
import type { CodePlace } from './CodePlace';
import { grouped, textCode } from './javaScript';
import { argumentIn, argumentOf, argumentsCode } from './parameters';
import { calledType } from './Triggers';
import { convertCode, readCode } from './values';
import { findInstance, findValueOf, objectVariableCode } from './variables';

/** An expression, or a part of one: the text of the whole, and the part. */
export type Written = Pick<ParsedExpression, 'text' | 'root'>;

const nothing = { number: '0', string: '""', key: '0' } as const;

/** Generates a value. Invalid or unknown parts become the type's empty value. */
export function valueCode({ text, root }: Written, kind: ValueKind, place: CodePlace): string {
  const partCode = (part: Syntax) => valueCode({ text, root: part }, kind, place);
  switch (root.kind) {
    case 'number': {
      const number = String(Number(text.slice(root.start, root.end)));
      return kind === 'number' ? number : textCode(number);
    }
    case 'text':
      return kind === 'string' ? textCode(root.value) : String(Number.parseFloat(root.value) || 0);
    case 'signed': {
      const value = partCode(root.value);
      if (kind === 'string' || text[root.start] === '+') return value;
      return `-${value.startsWith('-') ? `(${value})` : grouped(value)}`;
    }
    case 'group':
      return grouped(partCode(root.value));
    case 'calculation':
      return root.values.reduce((code, value, index) => {
        const sign = root.operators[index - 1]?.sign;
        const part = grouped(partCode(value));
        return index === 0 ? part : `${code} ${kind === 'string' || !sign ? '+' : sign} ${part}`;
      }, '');
    case 'path':
      return pathCode(text, root, kind, place);
    case 'call':
      return callCode(text, root, kind, place);
    case 'empty':
      return nothing[kind];
  }
}

/** The value of a variable, property or parameter. */
export function pathCode(text: string, path: PathSyntax, kind: ValueKind | 'key', place: CodePlace): string {
  const root = resolveRoot(path, place.scope.containers);
  if (root !== 'object')
    return readCode(findValueOf({ text, root: path }, 'variableOrPropertyOrParameter', place), kind);
  const [first, ...steps] = path.steps;
  if (first?.kind !== 'child') return nothing[kind];
  return ofInstance(path.name.name, kind, place, (instance) => {
    const variable = { text, root: { ...path, name: first.name, steps } };
    return readCode(
      { kind: 'variable', code: objectVariableCode(instance, path.name.name, variable, place) },
      kind,
    );
  });
}

/** An instance's result, or the empty value if there is no instance. */
function ofInstance(
  objectName: string,
  kind: keyof typeof nothing,
  place: CodePlace,
  write: (instance: string) => string,
): string {
  const { code, isCertain } = findInstance(objectName, place);
  return isCertain ? write(code) : `${write(`${code}?`)} ?? ${nothing[kind]}`;
}

function callCode(text: string, call: CallSyntax, kind: ValueKind, place: CodePlace): string {
  const { code, scope } = place;
  const { script } = code;
  const { object, behavior } = call;
  const { metadata, ownerType } = resolveCall(call, kind, scope.containers);
  if (object && !scope.containers.objects.hasObjectOrGroupNamed(object.name))
    script.report(new ProjectDiagnostic(ProjectDiagnostic.UnknownObject, object.name));
  if (!metadata) return nothing[kind];
  code.asked.add(calledType(call.name.name, ownerType));
  for (const file of metadata.includeFiles) script.file.includeFiles.add(file);

  const parameters = metadata.parameters.parameters;
  const ownParametersCount = behavior ? 2 : object ? 1 : 0;
  const typed = [...(call.arguments ?? [])];
  const values = parameters.map(({ codeOnly }, index) => {
    if (index < ownParametersCount) return argumentOf([object, behavior][index]?.name ?? '');
    const root = codeOnly ? undefined : typed.shift();
    return root ? argumentIn(text, root) : argumentOf('');
  });
  const { functionName, returnType } = metadata;
  return convertCode(calledCode(), returnType, kind);

  function calledCode(): string {
    const call = `${functionCode(functionName)}(${argumentsCode({ parameters, values, ownParametersCount, picking: 'look' }, place)})`;
    if (!object) return call;
    // "?." short-circuits for a missing instance.
    if (isMethod(functionName))
      return ofInstance(object.name, returnType, place, (instance) => {
        const owner = behavior
          ? behaviorCode(
              instance,
              { objectName: object.name, name: behavior.name, type: ownerType ?? '' },
              place,
            )
          : instance;
        return `${owner}.${call}`;
      });
    const { code: instance, isCertain } = findInstance(object.name, place);
    return isCertain ? call : `${instance} ? ${call} : ${nothing[returnType]}`;
  }
}

/** Other functions are named by their full path, also when they are called for each instance. */
export const isMethod = (functionName: string): boolean => !functionName.includes('.');

export const functionCode = (functionName: string): string =>
  functionName.replace(/^vnrt\.evtTools\./, 'evtTools.');

/** The behavior of an instance, or the instance itself for a capability. */
export function behaviorCode(
  instance: string,
  { objectName, name, type }: { objectName: string; name: string; type: string },
  place: CodePlace,
): string {
  if (isCapability(type)) return instance;
  const { code } = place;
  return `${instance}.getBehavior(${code.script.surroundings.behaviorName(name, objectName, code)})`;
}
