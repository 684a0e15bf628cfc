/*
 * Checks how declarations made on an extension come out when they are read back, through a
 * platform or directly from the object. The tests share one library but build their own extension
 * and platform. They cover the instructions derived from one value, the translation of texts, the
 * fallback for unknown types, and the replacement of a built-in extension by one of the project.
 */
import { afterEach, expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';

const vn = createCoreLibrary();
// The translation function sits on the shared library, so it is reset even when a test fails
// before doing it itself.
afterEach(() => {
  vn.getTranslation = undefined;
});

/**
 * The extension isn't loaded yet: addNewExtension takes a copy, so each test first declares what
 * it needs and then loads it. The name is set before the object is added, which makes the type
 * Jukebox::Box.
 */
function declareJukebox() {
  const extension = new vn.PlatformExtension().setExtensionInformation('Jukebox', 'Jukebox', '', '', 'MIT');
  const object = extension.addObject('Box', 'Box', '', 'box.svg', new vn.TextObject());
  const platform = new vn.Platform();
  return { extension, object, platform };
}

test('a value becomes an expression, a condition and an action with operator', () => {
  const { extension, object, platform } = declareJukebox();
  object
    .addExpressionAndConditionAndAction(
      'number',
      'Pitch',
      'Pitch',
      'the pitch.',
      'the pitch',
      '',
      'pitch.svg',
    )
    .addParameter('object', 'Box', 'Box')
    .useStandardParameters('number', vn.ParameterOptions.makeNewOptions().setDescription('Octaves'))
    .addParameter('layer', 'Layer', '', true)
    .setFunctionName('setPitch')
    .setGetter('getPitch');
  platform.addNewExtension(extension);

  const action = vn.MetadataProvider.getActionMetadata(platform, 'Jukebox::Box::SetPitch');
  expect(action.getSentence()).toBe('Change the pitch of _PARAM0_: _PARAM1_ _PARAM2_');
  // The object type was declared as Box and has gained the namespace. Then come the operator, with
  // number as its extra information, the value and the layer.
  expect(action.parameters.parameters.map((parameter) => parameter.getExtraInfo())).toEqual([
    'Jukebox::Box',
    'number',
    '',
    '',
  ]);
  expect([action.getFunctionName(), action.getGetter()]).toEqual(['setPitch', 'getPitch']);
  const condition = vn.MetadataProvider.getConditionMetadata(platform, 'Jukebox::Box::Pitch');
  expect(condition.getSentence()).toBe('The pitch of _PARAM0_ _PARAM1_ _PARAM2_');
  expect(condition.getDescription()).toBe('Compare the pitch.');
  const expression = vn.MetadataProvider.getObjectExpressionMetadata(platform, 'Jukebox::Box', 'Pitch');
  // The object and the layer, without operator and value. The function is the one given to
  // setGetter, which replaced setPitch.
  expect([expression.getParametersCount(), expression.getFunctionName()]).toEqual([2, 'getPitch']);
});

test('a boolean needs no operator, and no expression', () => {
  const { object } = declareJukebox();
  object
    .addExpressionAndConditionAndAction('boolean', 'Loud', 'Loud', 'the box is loud', 'loud', '', 'loud.svg')
    .addParameter('object', 'Box', 'Box')
    .useStandardParameters('boolean', vn.ParameterOptions.makeNewOptions())
    .setFunctionName('setLoud')
    .setGetter('isLoud');
  const action = object.getAllActions().get('Jukebox::Box::SetLoud');
  // Without an operator, the value directly follows the object, as parameter 1.
  expect(action.getSentence()).toBe('Set _PARAM0_ as loud: _PARAM1_');
  expect(action.getParameter(1).getType()).toBe('yesorno');
  expect(object.getAllConditions().get('Jukebox::Box::Loud').getSentence()).toBe('_PARAM0_ is loud');
  expect(object.getAllExpressions().keys().size()).toBe(0);
});

test("built-in texts are translated on each access, and a module's own texts are left alone", () => {
  const { object } = declareJukebox();
  const width = object
    .addScopedAction('SetWidth', 'Breite', 'Ändert die Breite.', 'die Breite', '', 'width.svg')
    .addParameter('object', 'Box', 'Box')
    .useStandardOperatorParameters('number', vn.ParameterOptions.makeNewOptions());
  const platform = vn.JsPlatform.get();
  const create = vn.MetadataProvider.getActionMetadata(platform, 'Create');

  // Set after the declarations, so the new texts can only come from a translation made on reading.
  vn.getTranslation = (text) => text.replace('Change', 'Ändere').replace('Create', 'Erzeuge');
  expect(width.getSentence()).toBe('Ändere die Breite of _PARAM0_: _PARAM1_ _PARAM2_');
  expect(create.getFullName()).toBe('Erzeuge an object');
  vn.getTranslation = undefined;
  expect(create.getFullName()).toBe('Create an object');
});

test('an undeclared type returns bad metadata', () => {
  const { extension, platform } = declareJukebox();
  platform.addNewExtension(extension);
  platform.removeExtension('Jukebox');
  // A second removal finds no extension of that name and has to leave the others in place.
  platform.removeExtension('Jukebox');
  const action = vn.MetadataProvider.getActionMetadata(platform, 'Jukebox::Play');
  expect(vn.MetadataProvider.isBadInstructionMetadata(action)).toBe(true);
  expect(action.getSentence()).toBe('Unknown or unsupported instruction');
  const object = vn.MetadataProvider.getObjectMetadata(platform, 'Jukebox::Box');
  expect(vn.MetadataProvider.isBadObjectMetadata(object)).toBe(true);
});

test("a project's extension hides a built-in one of its name only while it is loaded", () => {
  const { extension: builtIn, platform } = declareJukebox();
  platform.addNewExtension(builtIn);
  const extension = new vn.Project().insertNewEventsFunctionsExtension('Jukebox', 0);
  const hasBox = () =>
    !vn.MetadataProvider.isBadObjectMetadata(vn.MetadataProvider.getObjectMetadata(platform, 'Jukebox::Box'));
  // The second load replaces an extension of the project, not the built-in one. The platform must
  // still remember the built-in one then, or the removal below would bring back a version without
  // Box.
  for (const _load of [1, 2]) {
    const declared = new vn.PlatformExtension();
    vn.MetadataDeclarationHelper.declareExtension(declared, extension);
    platform.addNewExtension(declared);
    expect(hasBox()).toBe(false);
  }
  platform.removeExtension('Jukebox');
  // One removal is enough after two loads, since the second took the place of the first.
  expect(hasBox()).toBe(true);
});
