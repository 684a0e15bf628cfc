import { EventsFunction } from '../events/extensions/EventsFunction';
import type { PropertiesContainer } from '../events/properties/PropertiesContainer';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import type { ParameterMetadataContainer } from '../metadata/ParameterMetadataContainer';
import { ParameterMetadataTools } from '../metadata/ParameterMetadataTools';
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

/** A function is also called for deleted instances, as `onDestroy` is: those, its events see. */
const withoutGoneCode = (code: FunctionCode, list: string): string =>
  `evtTools.lists.withoutGone(${list}, ${code.script.share(code, 'deletions', 'evtTools.lists.countDeletions()')})`;

/**
 * The events of a function. It is called repeatedly, so its events are sibling functions, which get what they need as
 * parameters.
 */
export class FunctionSurroundings implements Surroundings {
  readonly isClosure = false;
  private readonly owner: (typeof owners)[keyof typeof owners];
  /** Names can repeat: two objects may have behaviors of the same name, or of the other's name. */
  private readonly parameters: ParameterMetadataContainer;
  private readonly ownParametersCount: number;

  constructor(
    private readonly place: FunctionPlace,
    private readonly names: Names,
  ) {
    const { behavior, object, extension, eventsFunction } = place;
    this.owner = owners[behavior ? 'behavior' : object ? 'object' : 'extension'];
    const { eventsFunctions } = behavior ?? object ?? extension;
    this.parameters = eventsFunction.getParametersForEvents(eventsFunctions);
    this.ownParametersCount = eventsFunctions.ownParametersCount;
  }

  // --- Parameters

  /** The parameters of the generated function, in the order in which instructions pass them. */
  getParameters(): string[] {
    const given = this.getGiven();
    // The new value of an action comes after its operator, at the end.
    if (this.place.eventsFunction.functionType === EventsFunction.ActionWithOperator)
      given.push(...given.splice(0, 1));
    return [this.owner.self, ...given.map((parameter) => this.parameterName(parameter)), 'caller'];
  }
  /** The parameters for the object and the behavior that own the function. */
  private get ownParameters(): readonly ParameterMetadata[] {
    return this.parameters.parameters.slice(0, this.ownParametersCount);
  }
  private getGiven(): ParameterMetadata[] {
    return this.parameters.parameters.slice(this.ownParametersCount);
  }
  private parameterName(parameter: ParameterMetadata): string {
    const { name } = parameter;
    const position = this.parameters.parameters.filter((other) => other.name === name).indexOf(parameter);
    const kind = position > 0 ? `parameter ${position + 1}` : 'parameter';
    return this.names.of(kind, name, parameter.valueType.isObject() ? `all${name}` : name);
  }
  private find(name: string, isWanted: (type: ValueTypeMetadata) => boolean): ParameterMetadata | undefined {
    return this.parameters.parameters.find(
      (parameter) => parameter.name === name && isWanted(parameter.valueType),
    );
  }
  /** That of the object; for a group of the function, the first of that name. */
  private findBehavior(name: string, objectName: string): ParameterMetadata | undefined {
    const { parameters } = this.parameters;
    const ofObject = parameters.find((parameter, index) => {
      const owner = ParameterMetadataTools.getObjectParameterIndexFor(this.parameters, index);
      return (
        parameter.name === name && parameter.valueType.isBehavior() && parameters[owner]?.name === objectName
      );
    });
    if (ofObject || !this.place.eventsFunction.objectGroups.has(objectName)) return ofObject;
    return this.find(name, (type) => type.isBehavior());
  }

  // --- The game

  scene(code: FunctionCode): string {
    const { scene } = this.owner;
    return scene === 'scene' ? code.use(scene) : code.script.share(code, 'scene', scene);
  }
  container(code: FunctionCode): string {
    const self = code.use(this.owner.self);
    // Functions of no object use the scene, wherever they are called.
    return self === 'scene' ? self : this.owner.container;
  }
  objectsContext(code: FunctionCode, areGiven: boolean): string {
    return `${this.functionContext(code)}.${areGiven ? 'givenObjectsContext' : 'objectsContext'}`;
  }
  triggerOwner(code: FunctionCode): string {
    return code.use(this.owner.self);
  }
  functionContext(code: FunctionCode): string {
    const given = this.givenCode();
    const isGivenObjects = this.getGiven().some(({ valueType }) => valueType.isObject());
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
    for (const parameter of this.parameters.parameters) {
      const isOwn = this.ownParameters.includes(parameter);
      const key = textCode(parameter.name);
      const value = this.parameterName(parameter);
      if (parameter.valueType.isObject())
        given.objects.push(`${key}: ${isOwn ? this.ownObjectCode() : value}`);
      else if (parameter.valueType.isBehavior())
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
      return script.findPicked(name) ? `evtTools.lists.living(${name})` : name;
    });
    const given = [task, `() => ${after.name}(${values.join(', ')})`];
    // The callers only go on if these events do.
    if (this.place.eventsFunction.isAsyncAction()) given.push(`${this.functionContext(code)}.task`);
    return `${this.scene(code)}.runAfter(${given.join(', ')});`;
  }

  // --- Names in the events

  makeObject(name: string): ObjectSource {
    const list = this.names.of('picked', name);
    const { self } = this.owner;
    if (this.ownParameters[0]?.name === name) {
      const instance = (code: FunctionCode) => code.use(self) + (this.place.behavior ? '.owner' : '');
      return new OwnObject(name, list, instance, withoutGoneCode);
    }
    const parameter = this.find(name, (type) => type.isObject());
    if (parameter) return new GivenObjects(name, list, this.parameterName(parameter), withoutGoneCode);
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
    const parameter = this.find(name, (type) => !type.isObject() && !type.isBehavior())!;
    const read = code.use(this.parameterName(parameter));
    const family = familyOf(parameter.getType());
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
    const parameter = this.findBehavior(name, objectName);
    if (parameter && parameter === this.ownParameters[1]) return `${code.use('behavior')}.name`;
    const isNeeded =
      objectName === this.ownParameters[0]?.name &&
      this.place.behavior?.properties.properties.some(
        (property) => property.name === name && property.type === 'Behavior',
      );
    if (!isNeeded && parameter) return code.use(this.parameterName(parameter));
    return this.nameFromProperty(name, 'Behavior', code);
  }
  resourceName(name: string, code: FunctionCode): string {
    const parameter = this.find(name, ({ type }) => familyOf(type) === 'resource');
    if (parameter) return code.use(this.parameterName(parameter));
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
