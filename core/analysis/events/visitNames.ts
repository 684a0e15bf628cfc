import type { EventsScope } from '../../events/EventsScope';
import type { EventsVisitor } from '../../events/walkEvents';
import type { NameUse, ValuePlace } from '../../expressions/names';
import { forEachName } from '../../expressions/namesInText';

/** Creates a visitor that reports every name in events: of objects, variables, functions and so on. */
export const visitNames = (
  tell: (use: NameUse, scope: EventsScope, place: ValuePlace) => void,
): EventsVisitor => ({
  parameter: (text, at, scope) => {
    forEachName(text, at, scope, (use) => tell(use, scope, at));
    return text;
  },
});
