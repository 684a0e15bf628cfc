import { EventsFunction } from '../events/extensions/EventsFunction';
import type { PropertiesContainer } from '../events/properties/PropertiesContainer';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import { ValueTypeMetadata } from '../metadata/ValueTypeMetadata';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { FunctionPlace } from '../scopes/EventsPlace';
import { familyOf } from '../tables/valueTypes';
import type { FunctionCode } from './FunctionCode';
import { recordCode, textCode } from './javaScript';
import type { Names } from './Names';
import { GivenObjects, KnownObject, type ObjectSource, OwnObject } from './objects';
import type { NamedValue, Surroundings } from './Surroundings';

/** How generated code accesses things, depending on the function's owner. */
const owners = {
  extension: { self: 'scene', scene: 'scene', container: 'caller?.container ?? scene' },
  behavior: { self: 'behavior', scene: 'behavior.getScene()', container: 'behavior.owner.container' },
  object: { self: 'self', scene: 'self.getScene()', container: 'self.children' },
} as const;

/**
 * The events of a function. It is called repeatedly, so its events are sibling functions, which get what they need as
 * parameters.
 */
export class FunctionSurroundings implements Surroundings {
  readonly isClosure = false;
  private readonly owner: (typeof owners)[keyof typeof owners];
  private readonly parameters: ReadonlyMap<string, ParameterMetadata>;
  /** The parameters for the object and the behavior that own the function. */
  private readonly ownParameters: readonly string[];

  constructor(
    private readonly place: FunctionPlace,
    private readonly names: Names,
  ) {
    const { behavior, object, extension, eventsFunction } = place;
    this.owner = owners[behavior ? 'behavior' : object ? 'object' : 'extension'];
    const { eventsFunctions } = behavior ?? object ?? extension;
    const { parameters } = eventsFunction.getParametersForEvents(eventsFunctions);
    this.parameters = new Map(parameters.map((parameter) => [parameter.name, parameter]));
    this.ownParameters = parameters.slice(0, eventsFunctions.ownParametersCount).map(({ name }) => name);
  }

  // --- Parameters

  /** The parameters of the generated function, in the order in which instructions pass them. */
  getParameters(): string[] {
    const names = this.getGivenNames();
    // The new value of an action comes after its operator, at the end.
    if (this.place.eventsFunction.functionType === EventsFunction.ActionWithOperator)
      names.push(...names.splice(0, 1));
    return [this.owner.self, ...names.map((name) => this.parameterName(name)), 'caller'];
  }
  private getGivenNames(): string[] {
    return [...this.parameters.keys()].filter((name) => !this.ownParameters.includes(name));
  }
  private parameterName(name: string): string {
    return this.names.of('parameter', name, this.familyOfParameter(name) === 'object' ? `all${name}` : name);
  }
  private familyOfParameter(name: string) {
    return familyOf(this.parameters.get(name)?.getType() ?? '');
  }

  // --- The game

  scene(code: FunctionCode): string {
    const { scene } = this.owner;
    return scene === 'scene' ? code.use(scene) : code.script.share(code, 'scene', scene);
  }
  objectsContext(code: FunctionCode): string {
    return `${this.functionContext(code)}.objectsContext`;
  }
  triggerOwner(code: FunctionCode): string {
    return code.use(this.owner.self);
  }
  deletionsAtStart(code: FunctionCode): string {
    return code.script.share(code, 'deletions', 'evtTools.lists.countDeletions()');
  }
  functionContext(code: FunctionCode): string {
    const given = this.givenCode();
    const isGivenObjects = this.getGivenNames().some((name) => this.familyOfParameter(name) === 'object');
    const values = [
      textCode(this.place.extension.name),
      this.owner.container,
      given && `() => (${given})`,
      isGivenObjects && 'caller',
    ];
    const made = `new vnrt.EventsFunctionContext(${values.filter(Boolean).join(', ')})`;
    return code.script.share(code, 'context', made);
  }
  /** All the function's arguments, by parameter name; empty if it has none. */
  private givenCode(): string {
    const given = { objects: [] as string[], behaviors: [] as string[], values: [] as string[] };
    for (const name of this.parameters.keys()) {
      const isOwn = this.ownParameters.includes(name);
      const key = textCode(name);
      const value = this.parameterName(name);
      if (this.familyOfParameter(name) === 'object')
        given.objects.push(`${key}: ${isOwn ? this.ownObjectCode() : value}`);
      else if (this.parameters.get(name)?.getType() === 'behavior')
        given.behaviors.push(`${key}: ${isOwn ? 'behavior.name' : value}`);
      else given.values.push(`${key}: ${value}`);
    }
    const parts = Object.entries(given).filter(([, members]) => members.length > 0);
    return parts.length > 0
      ? recordCode(parts.map(([kind, members]) => `${kind}: ${recordCode(members)}`))
      : '';
  }
  private ownObjectCode(): string {
    const instance = this.place.behavior ? 'behavior.owner' : 'self';
    return `new Map([[${instance}.name, [${instance}]]])`;
  }

  continueAfter(task: string, after: FunctionCode, code: FunctionCode): string {
    const { script } = code;
    const values = after.getParameters().map((name) => {
      code.use(name);
      return script.isList(name) ? `evtTools.lists.living(${name})` : name;
    });
    return `${this.scene(code)}.runAfter(${task}, () => ${after.name}(${values.join(', ')}));`;
  }

  // --- Names in the events

  makeObject(name: string): ObjectSource {
    const list = this.names.of('picked', name);
    const { self } = this.owner;
    if (this.ownParameters[0] === name) {
      const instance = (code: FunctionCode) => code.use(self) + (this.place.behavior ? '.owner' : '');
      return new OwnObject(
        name,
        list,
        (code) => `[${instance(code)}]`,
        (code) => `${instance(code)}.name`,
      );
    }
    if (this.parameters.has(name)) return new GivenObjects(name, list, this.parameterName(name));
    return new KnownObject(
      name,
      list,
      (code) => `${code.use(self)}.children.getLivingObjects(${textCode(name)})`,
    );
  }

  findValue(container: VariablesContainer, name: string, code: FunctionCode): NamedValue {
    const { sourceType } = container;
    if (sourceType === VariablesContainer.Parameters) return this.findParameter(name, code);
    if (sourceType === VariablesContainer.Properties) return this.findProperty(name, code);
    const variable = this.names.of(container, name);
    if (sourceType === VariablesContainer.Local) return { kind: 'variable', code: code.use(variable) };
    const owner = `${this.owner.scene}${sourceType === VariablesContainer.ExtensionGlobal ? '.getGame()' : ''}`;
    const extension = textCode(this.place.extension.name);
    const value = `${owner}.getExtensionVariables(${extension}).get(${textCode(name)})`;
    return { kind: 'variable', code: code.script.share(code, variable, value) };
  }
  private findParameter(name: string, code: FunctionCode): NamedValue {
    const read = code.use(this.parameterName(name));
    const family = this.familyOfParameter(name);
    if (family === 'variable') return { kind: 'variable', code: read };
    return { kind: family === 'number' || family === 'boolean' ? family : 'string', read };
  }
  private findProperty(name: string, code: FunctionCode): NamedValue {
    const { behavior, object } = this.place;
    const find = (container?: PropertiesContainer) =>
      container?.properties.find((property) => property.name === name);
    const own = find((behavior ?? object)?.properties);
    const family = familyOf(
      ValueTypeMetadata.convertPropertyTypeToValueType((own ?? find(behavior?.sharedProperties))?.type ?? ''),
    );
    const self = code.use(this.owner.self);
    const property = own ? 'Property' : 'SharedProperty';
    return {
      kind: family === 'number' || family === 'boolean' ? family : 'string',
      read: `${self}.get${property}(${textCode(name)})`,
      write: (value) => `${self}.set${property}(${textCode(name)}, ${value})`,
    };
  }

  /** Parameters and properties can stand for a behavior; a property only for one of the owner's. */
  behaviorName(name: string, objectName: string, code: FunctionCode): string {
    if (this.ownParameters[1] === name) return `${code.use('behavior')}.name`;
    const isNeeded =
      objectName === this.ownParameters[0] &&
      this.place.behavior?.properties.properties.some(
        (property) => property.name === name && property.type === 'Behavior',
      );
    if (!isNeeded && this.parameters.get(name)?.getType() === 'behavior')
      return code.use(this.parameterName(name));
    return this.nameFromProperty(name, 'Behavior', code);
  }
  resourceName(name: string, code: FunctionCode): string {
    if (this.familyOfParameter(name) === 'resource') return code.use(this.parameterName(name));
    return this.nameFromProperty(name, 'Resource', code);
  }
  /** The name that is in a property, or else the given one. */
  private nameFromProperty(name: string, type: string, code: FunctionCode): string {
    const { behavior, object } = this.place;
    const properties = [
      ...((behavior ?? object)?.properties.properties ?? []),
      ...(behavior?.sharedProperties.properties ?? []),
    ];
    const isNamed = properties.some((property) => property.name === name && property.type === type);
    const value = isNamed ? this.findProperty(name, code) : undefined;
    return value && 'read' in value ? value.read : textCode(name);
  }
}
