import type { JsCodeEvent } from '../events/kinds/JsCodeEvent';
import { type CodePlace, sourcesOf } from './CodePlace';
import { beginEvent, type EventPath, titleOf } from './events';
import { textCode } from './javaScript';
import { instancesCode } from './objects';

/**
 * Calls the user's JavaScript. It is declared outside of all generated functions, so that it only sees its arguments,
 * and its errors are caught.
 */
export function writeJsCode(event: JsCodeEvent, place: CodePlace, path: EventPath): void {
  const { inlineCode, useStrict, parameterObjects } = event;
  if (!inlineCode.trim()) return;
  const { code } = beginEvent(event, place, path);
  const { script } = code;
  const { surroundings } = script;
  const title = titleOf(place, path);

  const values = new Map([['runtimeScene', surroundings.scene(code)]]);
  if (parameterObjects.text.trim()) {
    const sources = sourcesOf(parameterObjects.text, place);
    values.set('objects', instancesCode(code, sources, 'narrow'));
  }
  if (place.scope.place.eventsFunction)
    values.set('eventsFunctionContext', surroundings.functionContext(code));

  const body = `${useStrict ? '"use strict";\n' : ''}${inlineCode}\n`;
  const mistake = findMistake([...values.keys()], body);
  if (mistake)
    code.add(`vnrt.reportError(${textCode(`The JavaScript in ${title} can't be understood: ${mistake}`)});`);
  else {
    const { writtenFunctions, names } = script.file;
    const name = names.of(event, `userFunc0x${(writtenFunctions.length + 1).toString(16)}`);
    writtenFunctions.push(`function ${name}(${[...values.keys()].join(', ')}) {\n${body}}`);
    const call = `${name}(${[...values.values()].join(', ')})`;
    code.add(`vnrt.guard(${textCode(`The JavaScript in ${title} failed`)}, () => ${call});`);
  }
  place.code.add(`${place.code.callInner(code)};`);
}

/** A syntax error would keep the whole script from loading. */
function findMistake(parameters: readonly string[], body: string): string | undefined {
  try {
    new Function(...parameters, body);
    return undefined;
  } catch (error) {
    // Where the page's CSP forbids compiling code, the check is left to the game.
    return error instanceof SyntaxError ? error.message : undefined;
  }
}
