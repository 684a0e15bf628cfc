import type { EventsScope } from '../../events/EventsScope';
import type { EventsVisitor } from '../../events/walkEvents';
import type { NameUse } from '../../expressions/names';
import { forEachName } from '../../expressions/namesInText';

/** Makes a walk over events tell of every name in them: of objects, variables, functions and all else. */
export const visitNames = (tell: (use: NameUse, scope: EventsScope) => void): EventsVisitor => ({
  parameter: (text, at, scope) => {
    forEachName(text, at, scope, (use) => tell(use, scope));
    return text;
  },
});
