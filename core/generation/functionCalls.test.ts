import { expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { DiagnosticReport } from '../project/DiagnosticReport';
import { declareExtensions } from '../testing/declareExtensions';
import { action, condition, when } from '../testing/writeEvents';
import { generateSceneCode } from './generateSceneCode';

const vn = createCoreLibrary();
const jumping = 'PlatformBehavior::PlatformerObjectBehavior';

function setUp() {
  const project = new vn.Project();
  const layout = project.insertNewLayout('Level', 0);
  const extension = project.insertNewEventsFunctionsExtension('Lab', 0);
  const addFunction = (name: string, type: number) => {
    const added = extension.getEventsFunctions().insertNewEventsFunction(name, 0);
    added.setFunctionType(type);
    return added;
  };
  const report = new DiagnosticReport();
  const generate = (...events: Parameters<typeof when>) => {
    layout.getEvents().load([when(...events)]);
    return generateSceneCode(project, layout, report).code;
  };
  return { project, layout, extension, addFunction, generate, report };
}

test('events never wait for conditions and expressions, also if these are marked as asynchronous', () => {
  const { project, extension, addFunction, generate } = setUp();
  const functions = [
    addFunction('IsReady', vn.EventsFunction.Condition),
    addFunction('Level', vn.EventsFunction.ExpressionAndCondition),
  ];
  for (const each of functions) each.setAsync(true);
  declareExtensions(project);

  const code = generate(
    [condition('Lab::IsReady')],
    [action('SetNumberVariable', 'Result', '=', 'Lab::Level()')],
  );
  expect(code).toContain('vnrt.evtsExt__Lab__IsReady.func(');
  expect(code).toContain('vnrt.evtsExt__Lab__Level.func(');
  const generator = new vn.EventsFunctionsExtensionCodeGenerator(project);
  for (const each of functions)
    expect(
      generator.generateFreeEventsFunctionCompleteCode(extension, each, 'vnrt.lab', new vn.SetString(), true),
    ).toMatch(/return .*\.returnValue;/);
});

test('an action with operator that has lost its getter calls nothing', () => {
  const { project, addFunction, generate } = setUp();
  addFunction('SetScore', vn.EventsFunction.ActionWithOperator).setGetterName('Gone');
  declareExtensions(project);
  const next = action('SetNumberVariable', 'Result', '=', '1');
  expect(generate([], [action('Lab::SetScore', '+', '5'), next])).toBe(generate([], [next]));
});

test('a call does nothing when its object lacks a behavior that the function needs', () => {
  const { project, layout, addFunction, generate, report } = setUp();
  for (const name of ['Hero', 'Rock']) layout.getObjects().insertNewObject(project, 'Sprite', name, 0);
  layout.getObjects().getObject('Hero').addNewBehavior(project, jumping, 'Jumper');
  layout.getObjects().getObjectGroups().insertNew('Nobody', 0);
  layout.getVariables().insertNew('Result', 0);
  const functions = [
    addFunction('Push', vn.EventsFunction.Action),
    addFunction('IsHigh', vn.EventsFunction.Condition),
    addFunction('Height', vn.EventsFunction.Expression),
  ];
  for (const { parameters, events } of functions) {
    parameters.addNewParameter('Target').setType('objectList');
    parameters.addNewParameter('Behavior').setType('behavior').setExtraInfo(jumping);
    events.load([when([condition('PlatformBehavior::IsJumping', 'Target', 'Behavior')], [])]);
  }
  declareExtensions(project);
  const generateCalls = (...values: [string, string]) =>
    generate(
      [condition('Lab::IsHigh', ...values)],
      [
        action('Lab::Push', ...values),
        action('SetNumberVariable', 'Result', '=', `Lab::Height(${values.join(', ')})`),
      ],
    ).match(/evtsExt__Lab__\w+/g);
  const all = ['evtsExt__Lab__IsHigh', 'evtsExt__Lab__Push', 'evtsExt__Lab__Height'];
  expect(generateCalls('Hero', 'Jumper')).toEqual(all);
  expect(generateCalls('Nobody', '')).toEqual(all);
  expect(report.count()).toBe(0);
  for (const [object, behavior] of [
    ['Hero', ''],
    ['Rock', 'Jumper'],
    ['Hero', 'Animation'],
  ] as const)
    expect(generateCalls(object, behavior)).toBeNull();
  expect(report.get(0).getExpectedValue()).toBe(jumping);

  for (const { events } of functions) events.clear();
  expect(generateCalls('Rock', '')).toEqual(all);
});
