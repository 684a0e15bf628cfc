import type { MapStringString, SetString } from '../binding/collections';
import type { EventsBasedEntity } from '../events/extensions/EventsBasedEntity';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import type { PropertiesContainer } from '../events/properties/PropertiesContainer';
import { codeName, methodName } from '../eventsBased/codeNames';
import type { EventsPlace } from '../scopes/EventsPlace';
import { generateFunction } from './generateFunction';
import { indented, textCode } from './javaScript';
import { ScriptFile } from './ScriptFile';

interface GeneratedClass {
  readonly place: EventsPlace & Required<Pick<EventsPlace, 'extension'>>;
  readonly kind: 'behavior' | 'object';
  readonly entity: EventsBasedEntity;
  /** The path of the class, with which the names of all its functions start. */
  readonly codeNamespace: string;
  /** By the names of the functions. */
  readonly methodNames: MapStringString;
  readonly baseClass: string;
  /** Getter methods, by name. */
  readonly readers: readonly (readonly [name: string, value: string])[];
  readonly register: string;
}

/** The script of a custom behavior or a custom object: a class whose methods run events. */
export function generateClass(generated: GeneratedClass, includeFiles: SetString): string {
  const { entity, place, codeNamespace: path, baseClass, readers } = generated;
  const file = new ScriptFile();
  const className = file.names.of('class', entity.name, codeName(entity.name));

  const methods = new Map<string, Method>();
  const functions: string[] = [];
  for (const eventsFunction of entity.eventsFunctions.functions) {
    const name = codeName(eventsFunction.name);
    const context = `${path}.${name}Context`;
    const eventName = `${name.charAt(0).toLowerCase()}${name.slice(1)}Event`;
    const { code, parameters } = generateFunction(
      { ...place, eventsFunction },
      file,
      `${context}.func`,
      eventName,
    );
    functions.push(`${context} = {};\n${code}`);
    const [, ...given] = parameters;
    const method = methods.get(methodOf(eventsFunction, generated)) ?? { given, calls: [] };
    method.calls.push(`${className}.${name}Context.func(${['this', ...given].join(', ')})`);
    methods.set(methodOf(eventsFunction, generated), method);
  }
  for (const path of file.includeFiles) includeFiles.items.add(path);
  for (const [name, value] of readers)
    if (!methods.has(name)) methods.set(name, { given: [], calls: [value] });

  const members = [...methods].map(methodCode);
  return file.wrap(
    [
      `${path.slice(0, path.lastIndexOf('.'))} ??= {};`,
      `${path} = class ${className} extends ${baseClass} {\n${indented(members.join('\n'))}\n};`,
      ...functions,
      `vnrt.${generated.register}(${textCode(`${place.extension.name}::${entity.name}`)}, ${path});`,
    ].join('\n\n'),
  );
}

/** Tests read properties like that: each is declared as a hidden condition or expression. */
export const propertyReaders = (
  kind: 'Property' | 'SharedProperty',
  { properties }: PropertiesContainer,
): [name: string, value: string][] =>
  properties.map(({ name }) => [`$${codeName(kind + name)}`, `this.get${kind}(${textCode(name)})`]);

/** An older name for the object's destruction callback. */
const methodOf = ({ name }: EventsFunction, { methodNames, kind }: GeneratedClass): string =>
  name === 'onOwnerRemovedFromScene' ? 'onDestroy' : (methodNames.items.get(name) ?? methodName(kind, name));

interface Method {
  readonly given: readonly string[];
  /** Usually one; a legacy function can coexist with its replacement. */
  readonly calls: string[];
}
const methodCode = ([name, { given, calls }]: [string, Method]): string => {
  const last = calls.length - 1;
  const lines = calls.map((call, index) => `${index === last ? 'return ' : ''}${call};`);
  return `${name}(${given.join(', ')}) {\n${indented(lines.join('\n'))}\n}`;
};
