import { expect, test } from 'vitest';
import { vn } from '../testing/loadExtensions';

const project = new vn.Project();
const makeConfiguration = (type: string) =>
  project.getObjects().insertNewObject(project, type, 'Object', 0).getConfiguration();

test.each([
  ['TileMap::TileMap', 'displayMode', 'Index', true, 'index'],
  ['TileMap::TileMap', 'displayMode', 'layers', false, 'visible'],
  ['TileMap::TileMap', 'isCollisionMaskEnabled', 'true', true, 'false'],
  ['TileMap::TileMap', 'layerIndex', '3px', true, '3'],
  ['TileMap::SimpleTileMap', 'tileSize', 'large', false, '8'],
  ['TileMap::CollisionMask', 'layerIndex', '0', true, '1'],
  ['TileMap::CollisionMask', 'fillOpacity', '300', true, '300'],
  ['BBText::BBText', 'align', 'RIGHT', true, 'right'],
  ['TextInput::TextInputObject', 'inputType', 'Text Area', true, 'text area'],
  ['TextInput::TextInputObject', 'fontSize', '-4', true, '1'],
  ['TextInput::TextInputObject', 'fillOpacity', '300', true, '255'],
  ['TextInput::TextInputObject', 'maxLength', '', true, '0'],
  ['Video::VideoObject', 'Looped', '1', true, 'true'],
  ['Video::VideoObject', 'Volume', '40%', true, '40'],
])('%s: %s set to "%s"', (type, property, value, isAccepted, shown) => {
  const configuration = makeConfiguration(type);
  expect(configuration.updateProperty(property, value)).toBe(isAccepted);
  expect(configuration.getProperties().get(property).getValue()).toBe(shown);
});

test('properties are stored under their field, and those without a label are not listed', () => {
  const video = makeConfiguration('Video::VideoObject');
  expect([video.updateProperty('Opacity', '128'), video.updateProperty('loop', '1')]).toEqual([true, false]);
  expect(video.save()).toEqual({ content: { opacity: 128, loop: false, volume: 100, videoResource: '' } });
  expect(video.getProperties().has('Opacity')).toBe(false);
});

test('older content shows what it meant then', () => {
  const mask = makeConfiguration('TileMap::CollisionMask');
  mask.load({ content: {} });
  const shown = ['useAllLayers', 'debugMode', 'fillOpacity', 'tilesetJsonFile'];
  expect(shown.map((name) => mask.getProperties().get(name).getValue())).toEqual(['true', 'false', '32', '']);
});

test('an instance keeps only the properties that its type declares', () => {
  const [input, instance] = [makeConfiguration('TextInput::TextInputObject'), new vn.InitialInstance()];
  expect(
    ['placeholder', 'fontSize'].map((name) => input.updateInitialInstanceProperty(instance, name, '9')),
  ).toEqual([true, false]);
  expect(input.getInitialInstanceProperties(instance).get('placeholder').getValue()).toBe('9');
});
