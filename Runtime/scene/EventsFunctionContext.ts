import type { RuntimeObject } from '../objects/RuntimeObject';
import type { ObjectLists } from '../tools/lists';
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

/** A call of an events-based function: its arguments and its return value. JavaScript events use it too. */
export class EventsFunctionContext {
  returnValue: number | string | boolean = false;
  private ownTask: ManualTask | null = null;
  private ownGiven: EventsFunctionArguments | null = null;

  constructor(
    private readonly extensionName: string,
    readonly container: InstanceContainer,
    /** Most functions only return a value, so their arguments are built lazily. */
    private readonly give: () => EventsFunctionArguments = () => ({}),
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
    const lists = this.given.objects?.[name];
    return lists ? [...lists.values()].flat() : this.container.getObjects(name);
  }
  getBehaviorName(parameterName: string): string {
    return this.given.behaviors?.[parameterName] ?? parameterName;
  }
  getArgument(name: string): unknown {
    return this.given.values?.[name] ?? '';
  }
  /** Creates an instance of the object that was given for a parameter. It joins those of the caller. */
  createObject(name: string): RuntimeObject | null {
    const lists = this.given.objects?.[name];
    const [objectName = name] = lists?.keys() ?? [];
    const object = this.container.createObject(objectName);
    if (object) lists?.get(objectName)?.push(object);
    return object;
  }
  /**
   * Where the events of the function create instances. Those join the ones that were given of the same object, so that
   * they are picked in the caller too.
   */
  get objectsContext(): ObjectsContext {
    const { container, given } = this;
    return {
      createObject: (name, place) => {
        const object = container.createObject(name, place);
        const lists = new Set(Object.values(given.objects ?? {}).map((some) => some.get(name)));
        if (object) for (const list of lists) list?.push(object);
        return object;
      },
      getLivingObjects: (name) => container.getLivingObjects(name),
      createObjectsFromExternalLayout: (...place) => container.createObjectsFromExternalLayout(...place),
    };
  }
}
