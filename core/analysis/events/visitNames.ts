import type { EventsVisitor } from '../../events/walkEvents';
import type { NameUse } from '../../expressions/names';
import { forEachName } from '../../expressions/namesInText';

/** Creates a visitor that reports every name in events: of objects, variables, functions and so on. */
export const visitNames = (tell: (use: NameUse) => void): EventsVisitor => ({
  parameter: (text, at, scope) => {
    forEachName(text, at, scope, tell);
    return text;
  },
});
