import type {
  BaseEvent,
  EventsList,
  InitialInstance,
  InitialInstancesContainer,
  Project,
  Variable,
  VariablesContainer,
} from '@core/library';
import type { Json, JsonRecord } from '@core/serialization/json';
import { eventTypes } from '@core/tables/eventTypes';

export type UndoableContainer = InitialInstancesContainer | EventsList | VariablesContainer;
export type Item = InitialInstance | BaseEvent | Variable;

/** How snapshots read and write one kind of list. */
export interface ItemAccess<List = UndoableContainer, ListItem = Item> {
  getItems(list: List): readonly ListItem[];
  /** Destroys nothing: an item that is left out may have moved to another list. */
  setItems(list: List, items: ListItem[]): void;
  getSubList?(item: ListItem): List;
  /** Long lists know when items were added, removed or moved, and where each is: -1 for those of other lists. */
  getRevision?(list: List): number;
  getPosition?(list: List, item: ListItem): number;
  /** The part of a record in which refactorings rename what it uses. */
  getUses?(record: JsonRecord): Json;
  /** Whether an item has lost something that it gets back when a refactoring is undone. */
  hasFormerContent?(record: JsonRecord): boolean;
  /** The record of an item that declares the same variables for its sub-items, and does nothing else. */
  getScope?(record: JsonRecord): JsonRecord | undefined;
  save(item: ListItem): JsonRecord;
  load(item: ListItem, record: JsonRecord, project?: Project): void;
  create(record: JsonRecord, project?: Project): ListItem;
}

const instancesAccess: ItemAccess<InitialInstancesContainer, InitialInstance> = {
  getItems: (list) => list.instances,
  setItems: (list, instances) => list.adopt(instances),
  getRevision: (list) => list.listRevision,
  getPosition: (list, instance) => list.getPosition(instance),
  // Of the objects and layers, `renameInInstances` changes the names, without creating thousands of instances.
  // Those that have something of their own for the behaviors of their object follow these.
  getUses: ({ name, initialVariables, behaviorOverridings, numberProperties }) =>
    (initialVariables || behaviorOverridings || numberProperties) && [
      initialVariables,
      behaviorOverridings && [name, behaviorOverridings],
      numberProperties,
    ],
  hasFormerContent: (record) => vn.WholeProjectRefactorer.hasFormerContent(record),
  save: (instance) => instance.save(),
  load: (instance, record, project) => instance.load(record, project),
  create(record, project) {
    const instance = new vn.InitialInstance('');
    instance.load(record, project);
    return instance;
  },
};

const eventsAccess: ItemAccess<EventsList, BaseEvent> = {
  getItems: (list) => list.events,
  setItems(list, events) {
    list.events = events;
  },
  getSubList: (event) => event.subEvents,
  getUses: (record) => record,
  getScope: ({ variables }) => (variables ? { type: eventTypes.standard, variables } : undefined),
  save: (event) => event.withoutSubEvents(() => event.save()),
  load: (event, record) => event.withoutSubEvents(() => event.load({ ...record, folded: event.folded })),
  create: (record) => vn.EventsList.readEvent(record),
};

const variablesAccess: ItemAccess<VariablesContainer, Variable> = {
  getItems: (list) => list.variables,
  setItems: (list, variables) => list.adopt(variables),
  // Events and instances follow an undo by the identifiers. Opening a list must store none.
  save: (variable) => variable.save(true),
  load: (variable, record) => variable.load(record),
  create(record) {
    const variable = new vn.Variable();
    variable.load(record);
    return variable;
  },
};

export function getItemAccess(container: UndoableContainer): ItemAccess {
  if ('instances' in container) return instancesAccess;
  return 'events' in container ? eventsAccess : variablesAccess;
}
