import { CustomObjectContainer } from '../objects/custom/CustomObjectContainer';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { addTo, type ObjectLists } from '../tools/lists';
import type { VariablesContainer } from '../variables/VariablesContainer';
import { ManualTask } from './AsyncTask';
import type { InstanceContainer, ObjectsContext } from './InstanceContainer';

export interface EventsFunctionArguments {
  /** The objects that were given, by the name of the parameter. */
  objects?: Record<string, ObjectLists>;
  /** The names of the behaviors on these objects, by the name of the parameter. */
  behaviors?: Record<string, string>;
  /** The other values, by the name of the parameter. */
  values?: Record<string, unknown>;
}

/** A child of a custom object may be called `constructor`, which all records seem to have. */
const findOwn = <Value>(record: Readonly<Record<string, Value>> = {}, name: string): Value | undefined =>
  Object.hasOwn(record, name) ? record[name] : undefined;

/** A call of an events-based function: its arguments and its return value. JavaScript events use it too. */
export class EventsFunctionContext {
  returnValue: number | string | boolean = false;
  private ownTask: ManualTask | null = null;
  private ownGiven: EventsFunctionArguments | null = null;
  /** The parameters whose objects this function gives to the one that it calls. */
  private passed: readonly string[] = [];

  constructor(
    private readonly extensionName: string,
    readonly container: InstanceContainer,
    /** Most functions only return a value, so their arguments are built lazily. */
    private readonly give: () => EventsFunctionArguments = () => ({}),
    /** The function that gave the objects, unless a scene did. */
    private readonly caller?: EventsFunctionContext,
  ) {}

  private get given(): EventsFunctionArguments {
    this.ownGiven ??= this.give();
    return this.ownGiven;
  }
  /** What events wait for when the function is asynchronous. */
  get task(): ManualTask {
    this.ownTask ??= new ManualTask();
    return this.ownTask;
  }
  /** The scene variables of the function's extension. */
  get sceneVariables(): VariablesContainer {
    return this.container.getScene().getExtensionVariables(this.extensionName);
  }
  get globalVariables(): VariablesContainer {
    return this.container.getGame().getExtensionVariables(this.extensionName);
  }

  /** All instances that were given for a parameter, or that a custom object has as a child. */
  getObjects(name: string): RuntimeObject[] {
    const lists = findOwn(this.given.objects, name);
    return lists ? [...lists.values()].flat() : this.container.getObjects(name);
  }
  getBehaviorName(parameterName: string): string {
    return findOwn(this.given.behaviors, parameterName) ?? parameterName;
  }
  getArgument(name: string): unknown {
    return findOwn(this.given.values, name) ?? '';
  }
  /** Creates an instance of the object that was given for a parameter. It joins those of the callers. */
  createObject(name: string): RuntimeObject | null {
    const given = findOwn(this.given.objects, name);
    const [objectName = name] = given?.keys() ?? [];
    return (given ? this.givenObjectsContext : this.objectsContext).createObject(objectName);
  }
  /**
   * Where the events of the function create instances. Those join the ones that were given of the same object, so that
   * they are picked in the callers too.
   */
  get objectsContext(): ObjectsContext {
    return this.makeObjectsContext((name) => this.findContainer(name));
  }
  /** The same for objects that were given: a custom object may have a child of their name. */
  get givenObjectsContext(): ObjectsContext {
    return this.makeObjectsContext((name) => this.findGivenContainer(name));
  }
  /** For a function that is called with objects of these parameters: a child of their name isn't meant there, either. */
  passOn(...parameters: string[]): EventsFunctionContext {
    const context = new EventsFunctionContext(
      this.extensionName,
      this.container,
      () => this.given,
      this.caller,
    );
    context.passed = parameters;
    return context;
  }
  private makeObjectsContext(find: (name: string) => InstanceContainer): ObjectsContext {
    return {
      createObject: (name, place) => {
        const object = find(name).createObject(name, place);
        if (object) this.join(object);
        return object;
      },
      getLivingObjects: (name) => find(name).getLivingObjects(name),
      createObjectsFromExternalLayout: (...place) => this.container.createObjectsFromExternalLayout(...place),
    };
  }
  /** A custom object can be given objects that live outside of it. */
  private findContainer(name: string): InstanceContainer {
    if (this.passed.some((parameter) => this.given.objects?.[parameter]?.has(name)))
      return this.findGivenContainer(name);
    return this.container._objects.has(name) ? this.container : this.findOuterContainer(name);
  }
  /** Where the given instances are, or would be. */
  private findGivenContainer(name: string): InstanceContainer {
    for (const lists of Object.values(this.given.objects ?? {})) {
      const [instance] = lists.get(name) ?? [];
      if (instance) return instance.container;
    }
    return this.findOuterContainer(name);
  }
  private findOuterContainer(name: string): InstanceContainer {
    const { container, caller } = this;
    if (caller) return caller.findContainer(name);
    return container instanceof CustomObjectContainer ? container.owner.container : container;
  }
  private join(object: RuntimeObject): void {
    const lists = Object.values(this.given.objects ?? {})
      .map((some) => some.get(object.name))
      .filter((list) => list !== undefined);
    // A custom object can create a child that only has the name of what it was given.
    if (lists.length === 0 || this.findGivenContainer(object.name) !== object.container) return;
    addTo(lists, [object]);
    this.caller?.join(object);
  }
}
