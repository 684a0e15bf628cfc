import { EventsScope } from '../events/EventsScope';
import { EventsFunction } from '../events/extensions/EventsFunction';
import type { FunctionPlace } from '../scopes/EventsPlace';
import { EventsScript } from './EventsScript';
import { writeEvents } from './events';
import { FunctionCode } from './FunctionCode';
import { FunctionSurroundings } from './FunctionSurroundings';
import { indented } from './javaScript';
import type { ScriptFile } from './ScriptFile';

/**
 * Turns the events of a function into code that assigns the function to a path under `vnrt`.
 *
 * @param target the full path: errors show it as the function's name, by which the editor knows it
 */
export function generateFunction(
  place: FunctionPlace,
  file: ScriptFile,
  target: string,
  eventName = 'event',
): { code: string; parameters: readonly string[] } {
  const { eventsFunction, extension, behavior, object } = place;
  const surroundings = new FunctionSurroundings(place, file.names);
  const title = [extension, behavior ?? object, eventsFunction]
    .flatMap((part) => part?.name ?? [])
    .join('::');
  const script = new EventsScript(file, surroundings, title, eventName);
  const called = new FunctionCode(script);
  script.openSheets.push(eventsFunction.events);
  writeEvents(eventsFunction.events, { code: called, scope: new EventsScope(place) }, []);
  const result = resultOf(eventsFunction);
  const context = result.code ? surroundings.functionContext(called) : '';

  const used = called.getParameters();
  const shared = [...script.getShared()].filter(([name]) => used.includes(name));
  const body = [
    ...shared.map(([name, value]) => `const ${name} = ${value};`),
    result.nothing && `${context}.returnValue = ${result.nothing};`,
    called.getBody(),
    result.code && `return ${context}.${result.code};`,
  ];
  const parameters = surroundings.getParameters();
  const text = `${target} = function (${parameters.join(', ')}) {\n${indented(body.filter(Boolean).join('\n'))}\n};`;
  return { code: [text, ...script.functions.map(String)].join('\n\n'), parameters };
}

/** How the function reads its return value from its context, and the default if no event set one. */
function resultOf(eventsFunction: EventsFunction): { code?: string; nothing?: string } {
  const { functionType, expressionType } = eventsFunction;
  if (eventsFunction.isAsyncAction()) return { code: 'task' };
  if (functionType === EventsFunction.Action || functionType === EventsFunction.ActionWithOperator) return {};
  if (functionType === EventsFunction.Condition) return { code: 'returnValue' };
  return { code: 'returnValue', nothing: expressionType.isNumber() ? '0' : '""' };
}
