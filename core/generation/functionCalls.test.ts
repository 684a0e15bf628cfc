import { expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { DiagnosticReport } from '../project/DiagnosticReport';
import { declareExtensions } from '../testing/declareExtensions';
import { action, condition, when } from '../testing/writeEvents';
import { generateSceneCode } from './generateSceneCode';

const vn = createCoreLibrary();

function setUp() {
  const project = new vn.Project();
  const layout = project.insertNewLayout('Level', 0);
  const extension = project.insertNewEventsFunctionsExtension('Lab', 0);
  const addFunction = (name: string, type: number) => {
    const added = extension.getEventsFunctions().insertNewEventsFunction(name, 0);
    added.setFunctionType(type);
    return added;
  };
  const generate = (...events: Parameters<typeof when>) => {
    layout.getEvents().load([when(...events)]);
    return generateSceneCode(project, layout, new DiagnosticReport()).code;
  };
  return { project, extension, addFunction, generate };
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
