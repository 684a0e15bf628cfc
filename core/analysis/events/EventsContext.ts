import { BoundObject } from '../../binding/BoundObject';
import { SetString } from '../../binding/collections';

/** The objects that events use, in the order in which they name them. */
export class EventsContext extends BoundObject {
  private readonly objectNames = new Set<string>();
  private readonly variableNames = new Set<string>();
  private readonly changedVariableNames = new Set<string>();
  private readonly behaviorNames = new Map<string, Set<string>>();
  /** The parameters and properties that hold the name of a resource, with their parameter types. */
  readonly outerResources = new Map<string, string>();
  /**
   * The names of what belongs to the function whose events these are: actions that return its result or end it, and "trigger
   * once" where each instance has its own.
   */
  readonly boundInstructions = new Set<string>();
  /** The objects that the events create instances of. */
  readonly createdObjects = new Set<string>();
  /** The sheets that the events include. */
  readonly linkedSheets = new Set<string>();

  /** Records a name in the events, and the objects that it refers to. */
  addObjectOrGroup(name: string, objectNames: readonly string[]): void {
    if (!this.behaviorNames.has(name)) this.behaviorNames.set(name, new Set());
    for (const objectName of objectNames) this.objectNames.add(objectName);
  }
  addBehavior(objectOrGroupName: string, behaviorName: string): void {
    this.behaviorNames.get(objectOrGroupName)?.add(behaviorName);
  }
  addVariable(name: string, isChanged: boolean): void {
    if (isChanged) this.changedVariableNames.add(name);
    this.variableNames.add(name);
  }

  /** The variables, parameters and properties that the events use without declaring them. Not those of objects. */
  getOuterVariableNames(): SetString {
    return new SetString(new Set(this.variableNames));
  }
  /** The outer variables that stand where only a real variable will do, and no parameter: mostly, to be changed. */
  getChangedOuterVariableNames(): SetString {
    return new SetString(new Set(this.changedVariableNames));
  }
  /** Every object that the events can mean, also as part of a group. */
  getObjectNames(): SetString {
    return new SetString(new Set(this.objectNames));
  }
  /** The objects and groups that the events name directly. */
  getReferencedObjectOrGroupNames(): SetString {
    return new SetString(new Set(this.behaviorNames.keys()));
  }
  getBehaviorNamesOfObjectOrGroup(name: string): SetString {
    return new SetString(new Set(this.behaviorNames.get(name)));
  }
}
