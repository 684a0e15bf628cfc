/*
 * Checks that functions, behaviors and properties made with events can be looked up as metadata on
 * a platform, and that names in generated code don't clash. Both tests build the same small
 * extension afresh. The first declares it, adds it to a platform and reads sentences, parameter
 * types and function names back; the second only compares code namespaces.
 */
import { expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';

const vn = createCoreLibrary();

/** An extension "Health" with a free action, and a behavior of the same name whose value can be read and set. */
function makeHealthExtension() {
  const project = new vn.Project();
  const extension = project.insertNewEventsFunctionsExtension('Health', 0);
  const heal = extension.getEventsFunctions().insertNewEventsFunction('Heal_all', 0);
  heal.setSentence('Heal _PARAM1_ by _PARAM2_');
  heal.getParameters().addNewParameter('Objects').setType('objectList');
  heal.getParameters().addNewParameter('Amount').setType('expression').setDescription('How much');
  // A lifecycle function, which must not become an action.
  extension.getEventsFunctions().insertNewEventsFunction('onSceneLoaded', 1);

  const behavior = extension.getEventsBasedBehaviors().insertNew('Health', 0);
  behavior.getPropertyDescriptors().insertNew('Maximum', 0).setType('Number').setValue('100');
  const functions = behavior.getEventsFunctions();
  const level = functions.insertNewEventsFunction('Level', 0);
  level.setFunctionType(vn.EventsFunction.ExpressionAndCondition);
  level.setDescription('the health of the object');
  level.setSentence('the health in percent of _PARAM2_');
  level.getParameters().addNewParameter('Object').setType('objectList');
  level.getParameters().addNewParameter('Behavior').setType('behavior').setExtraInfo('Health::Health');
  level.getParameters().addNewParameter('Base').setType('expression');
  const setLevel = functions.insertNewEventsFunction('SetLevel', 1);
  setLevel.setFunctionType(vn.EventsFunction.ActionWithOperator);
  // Ties the setter to `Level`. It has no sentence or parameters of its own: the action expected
  // below takes them from the getter.
  setLevel.setGetterName('Level');
  functions.insertNewEventsFunction('onCreated', 2);
  return { project, extension, behavior };
}

test('functions made with events become instructions like any other', () => {
  const { project, extension, behavior } = makeHealthExtension();
  const declared = new vn.PlatformExtension();
  vn.MetadataDeclarationHelper.declareExtension(declared, extension);
  const methodNames = new vn.MapStringString();
  vn.MetadataDeclarationHelper.generateBehaviorMetadata(project, declared, extension, behavior, methodNames);
  const helper = new vn.MetadataDeclarationHelper();
  for (const eventsFunction of extension.eventsFunctions.functions)
    helper.generateFreeFunctionMetadata(project, declared, extension, eventsFunction);

  const platform = new vn.Platform();
  platform.addNewExtension(declared);
  // Everything below reads from the platform, so the lookups have to work after this extension is
  // deleted.
  declared.delete();

  const summary = (type: string, kind: 'Action' | 'Condition') => {
    const metadata = vn.MetadataProvider[`get${kind}Metadata`](platform, type);
    const types = metadata.parameters.parameters.map((parameter) => parameter.getType()).join(' ');
    return [metadata.getSentence(), types, metadata.getFunctionName(), metadata.getGetter()];
  };
  // The declared parameters stand between two added ones, so `Objects` is number 1, as the
  // sentence has it. The underscore of `Heal_all` is mangled to `_95`.
  expect(summary('Health::Heal_all', 'Action')).toEqual([
    'Heal _PARAM1_ by _PARAM2_',
    'currentScene objectList expression eventsFunctionContext',
    'vnrt.evtsExt__Health__Heal_95all.func',
    '',
  ]);
  // The second has a label, the first only its name.
  const healParameters = vn.MetadataProvider.getActionMetadata(platform, 'Health::Heal_all').parameters
    .parameters;
  // Index 0 is the added `currentScene`, so the slice picks the two declared parameters.
  expect(healParameters.slice(1, 3).map((parameter) => parameter.getDescription())).toEqual([
    'Objects',
    'How much',
  ]);
  // Object, behavior and `Base` are parameters 0 to 2. The operator and the number to compare with
  // follow as 3 and 4, which the sentence gets at its end.
  expect(summary('Health::Health::Level', 'Condition')).toEqual([
    'The health in percent of _PARAM2_ of _PARAM0_ _PARAM3_ _PARAM4_',
    'object behavior expression relationalOperator number eventsFunctionContext',
    '$Level',
    '',
  ]);
  expect(summary('Health::Health::SetLevel', 'Action')).toEqual([
    'Change the health in percent of _PARAM2_ of _PARAM0_: _PARAM3_ _PARAM4_',
    'object behavior expression operator number eventsFunctionContext',
    '$SetLevel',
    '$Level',
  ]);
  const level = vn.MetadataProvider.getBehaviorExpressionMetadata(platform, 'Health::Health', 'Level');
  expect(level.getDescription()).toBe('Return the health of the object.');

  const metadata = vn.MetadataProvider.getBehaviorMetadata(platform, 'Health::Health');
  expect(metadata.getProperties().get('Maximum').getValue()).toBe('100');
  // The number property `Maximum` yields an expression with the prefix `Property`, which stays
  // hidden.
  expect(metadata.getAllExpressions().get('PropertyMaximum').isShown()).toBe(false);
  // Lifecycle names are kept as they are, without the `$` that `$Level` has.
  expect(methodNames.get('onCreated')).toBe('onCreated');
  expect(platform.index.actions.has('Health::onSceneLoaded')).toBe(false);
});

test('whatever has another name, or is of another kind, has another file of code', () => {
  const { extension } = makeHealthExtension();
  const helper = vn.MetadataDeclarationHelper;
  const prefix = helper.getExtensionCodeNamespacePrefix(extension);
  // Names that are easily confused once mangled: `A_5` becomes `A_955`, `A_95` becomes `A_9595`,
  // and `A 5` becomes `A_u0000205`. The composed and the decomposed é look alike but are different
  // strings, so they need different files too.
  const names = ['A_5', 'A\u03bb', 'a_5', 'A 5', 'A_95', 'A\u251c', 'A_', '\u00e9', 'e\u0301', 'e'];
  const files = names.flatMap((name) => {
    const object = extension.getEventsBasedObjects().insertNew(name, 0);
    const behavior = extension.getEventsBasedBehaviors().insertNew(name, 0);
    return [
      helper.getObjectFunctionCodeNamespace(object, prefix),
      helper.getBehaviorFunctionCodeNamespace(behavior, prefix),
    ];
  });
  // Ten names, each for an object and a behavior, must give 20 distinct namespaces.
  expect(new Set(files).size).toBe(2 * names.length);
});
