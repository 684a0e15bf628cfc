import { createCoreLibrary } from '@core/initialize';
import type { EventsList, Project } from '@core/library';
import { beforeAll, describe, expect, it } from 'vitest';
import { unserializeFromJSObject } from '../serialization/serialization';
import { type DiagnosticError, findProjectDiagnosticErrors, groupDiagnosticErrors } from './diagnosticErrors';
import { getEventAtPath } from './getEventAtPath';

beforeAll(() => {
  globalThis.vn = createCoreLibrary();
  vn.initializePlatforms();
});

const instruction = (value: string, ...parameters: string[]) => ({ type: { value }, parameters });
const event = (...actions: object[]) => ({ type: 'BuiltinCommonInstructions::Standard', actions });
const brokenEvent = event(instruction('Gone::Vanish'));

const setEvents = (project: Project, list: EventsList, events: object[]): void =>
  unserializeFromJSObject(list, events, 'unserializeFrom', project);

/** "[1,0] missing-instruction Gone::Vanish": what is wrong and where. */
const short = (error: DiagnosticError): string =>
  [
    JSON.stringify(error.eventPath),
    error.type,
    error.instructionType,
    'parameterIndex' in error && `${error.parameterIndex}="${error.parameterValue}"`,
  ]
    .filter(Boolean)
    .join(' ');

it('finds missing instructions and parameters in the events that run', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const events = project.insertNewLayout('Level', 0).getEvents();
  setEvents(project, events, [
    // The last parameter, "stop the other scenes?", may stay empty.
    event(instruction('Scene', '', '"Level"', ''), instruction('Scene', '', '', '')),
    { ...event(), events: [{ ...event(), conditions: [instruction('Gone::IsThere')] }] },
    { ...brokenEvent, disabled: true },
    event(instruction(''), instruction('SceneBackground', '', 'Sky +')),
  ]);
  const errors = findProjectDiagnosticErrors(project);
  expect(errors.map(short)).toEqual([
    '[0] missing-parameter Scene 1=""',
    '[1,0] missing-instruction Gone::IsThere',
    '[3] invalid-parameter SceneBackground 1="Sky +"',
  ]);
  expect(errors[1]).toMatchObject({ isCondition: true, locationType: 'scene', locationName: 'Level' });
  expect(errors[2]!.instructionSentence).toContain('Sky +');
  expect(getEventAtPath(events, errors[1]!.eventPath)?.getType()).toBe('BuiltinCommonInstructions::Standard');

  const { missingInstructions, invalidParameters } = groupDiagnosticErrors(errors);
  expect([...missingInstructions.keys(), ...invalidParameters.keys()]).toEqual(['Gone', 'scene: Level']);
});

describe('The place of an error', () => {
  it("is reported for external events and for the functions of the project's own extensions", () => {
    const project = vn.ProjectHelper.createNewVNRTProject();
    setEvents(project, project.insertNewExternalEvents('Weather', 0).getEvents(), [brokenEvent]);
    const own = project.insertNewEventsFunctionsExtension('Tools', 0);
    const fromStore = project.insertNewEventsFunctionsExtension('Health', 1);
    fromStore.setOrigin('varnoth-extension-store', 'Health');
    for (const extension of [own, fromStore]) {
      const behavior = extension.getEventsBasedBehaviors().insertNew('Walker', 0);
      for (const functions of [extension.getEventsFunctions(), behavior.getEventsFunctions()])
        setEvents(project, functions.insertNewEventsFunction('Run', 0).getEvents(), [brokenEvent]);
    }
    const places = findProjectDiagnosticErrors(project).map(
      ({ locationType, locationName }) => `${locationType}: ${locationName}`,
    );
    expect(places).toEqual([
      'external-events: Weather',
      'extension: Tools / Run',
      'extension: Tools / Walker / Run',
    ]);
  });
});
