/*
 * Edits the ordering and the loop index variable of looping events. Each change goes through
 * `editEvent` and so is one undo step; adding or removing the variable also refreshes the sheet,
 * since sub-events see it.
 */
import type { BaseEvent, ForEachEvent } from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { asLoopEvent } from '../model/eventContexts';
import type { Sheet } from '../model/Sheet';
import { editEvent } from './history';

/** Stands in for the object of a for-each event until one is chosen. */
export const getOrderedObjectName = (event: ForEachEvent): string => event.getObjectToPick() || '<Object>';

/** Starts an expression for the user to complete. */
export const addOrdering = (sheet: Sheet, event: ForEachEvent): void =>
  editEvent(sheet, event, () => {
    // With `Enemy` as the object this gives `Enemy.`, and without one `<Object>.`.
    event.setOrderBy(`${getOrderedObjectName(event)}.`);
    event.setOrder('asc');
  });

export const removeOrdering = (sheet: Sheet, event: ForEachEvent): void =>
  editEvent(sheet, event, () => {
    event.setOrderBy('');
    event.setLimit('');
  });

export function addLoopIndexVariable(sheet: Sheet, event: BaseEvent): void {
  const visible = sheet.getAccessor(event).get().getVariablesContainersList();
  // Avoids every name that the event can see, not just its own variables, so that the new one
  // hides none of them.
  const name = generateUniqueName('LoopIndex', (each) => visible.has(each));
  const variables = event.getVariables();
  const change = () => {
    variables.insertNew(name, variables.count()).setValue(0);
    asLoopEvent(event)?.setLoopIndexVariableName(name);
  };
  editEvent(sheet, event, change, { changesVariables: true });
}

export function removeLoopIndexVariable(sheet: Sheet, event: BaseEvent): void {
  const loop = asLoopEvent(event);
  if (!loop) return;
  const change = () => {
    const name = loop.getLoopIndexVariableName();
    // The loop may have no index variable, or name one that its own variables do not hold.
    if (loop.getVariables().has(name)) loop.getVariables().remove(name);
    loop.setLoopIndexVariableName('');
  };
  editEvent(sheet, event, change, { changesVariables: true });
}
