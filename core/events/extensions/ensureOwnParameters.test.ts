/*
 * Checks which parameters a behavior's function has after ensureOwnParameters, for several lists
 * it may start with. Parameters are written as short texts, which are parsed into a new function
 * and formatted again to be compared.
 */
import { expect, test } from 'vitest';
import { buildRichProject } from '../../testing/richProject';
import { ensureOwnParameters } from './ensureOwnParameters';

// `Boats` isn't taken for the owner, since it is an object list with another name, so two
// parameters are inserted before it. `Object` is accepted by its name and only gets a new type.
// `Ship` and `Buoyancy` are accepted by type and keep their names.
test.each([
  {
    what: 'a new function',
    before: [],
    after: ['Object: object', 'Behavior: behavior Harbor::Floating'],
  },
  {
    what: 'a free function that begins with other objects and one of their behaviors',
    before: ['Boats: objectList', 'Sail: behavior Harbor::Sailing', 'Speed: expression'],
    after: [
      'Object: object',
      'Behavior: behavior Harbor::Floating',
      'Boats: objectList',
      'Sail: behavior Harbor::Sailing',
      'Speed: expression',
    ],
  },
  {
    what: 'a free function that was made of one of a behavior',
    before: ['Object: objectList', 'Behavior: behavior Harbor::Sailing', 'Speed: expression'],
    after: ['Object: object', 'Behavior: behavior Harbor::Floating', 'Speed: expression'],
  },
  {
    what: 'a function whose events know them by other names',
    before: ['Ship: object', 'Buoyancy: behavior Harbor::Floating'],
    after: ['Ship: object', 'Buoyancy: behavior Harbor::Floating'],
  },
])('a behavior adds its own parameters to $what', ({ before, after }) => {
  const harbor = buildRichProject().getEventsFunctionsExtension('Harbor');
  const floating = harbor.behaviors.get('Floating');
  const { parameters } = floating.eventsFunctions.insertNewEventsFunction('Pasted', 0);
  for (const parameter of before) {
    // The colon is optional in the pattern but the space isn't, so `Sail: behavior
    // Harbor::Sailing` gives three parts and the `::` stays whole.
    const [name = '', type = '', extraInfo = ''] = parameter.split(/:? /);
    parameters.addNewParameter(name).setType(type).setExtraInfo(extraInfo);
  }
  // It is also called when nothing has changed.
  for (const _time of [1, 2]) ensureOwnParameters(harbor, floating);
  const written = parameters.parameters.map((parameter) =>
    `${parameter.name}: ${parameter.getType()} ${parameter.getExtraInfo()}`.trim(),
  );
  expect(written).toEqual(after);
});
