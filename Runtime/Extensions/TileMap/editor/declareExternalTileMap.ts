import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareInstructions, type InstructionRow } from '@core/tables/instructionTable';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { addCapabilities, addScripts, orderPropertyGroups } from '../../editor/declareObject';
import type { Translate } from '../../JsExtension';
import type { TileMapContent } from '../internal/TileMapDrawing';
import { classFilterRow, icon, mapFile, olderSizeRows, tilesetFileTexts, tilesetRow } from './sharedRows';

const content: TileMapContent = {
  tilemapJsonFile: '',
  tilesetJsonFile: '',
  tilemapAtlasImage: '',
  displayMode: 'visible',
  layerIndex: 0,
  levelIndex: 0,
  animationSpeedScale: 1,
  animationFps: 4,
  collisionMaskTag: '',
  isCollisionMaskEnabled: true,
};

const properties: ObjectPropertyRow[] = [
  {
    ...mapFile,
    name: 'tilemapJsonFile',
    label: 'Tilemap file (Tiled or LDtk)',
    description: 'This is the file that was saved or exported from Tiled or LDtk.',
    group: 'LDtk or Tiled',
  },
  {
    ...tilesetRow,
    description:
      "Optional: specify this if you've saved the tileset in a different file as the Tiled tilemap.",
    group: 'Tiled only',
  },
  {
    name: 'tilemapAtlasImage',
    type: 'resource',
    extraInfo: 'image',
    label: 'Atlas image',
    description: 'The Atlas image containing the tileset.',
    group: 'Tiled only',
  },
  {
    name: 'displayMode',
    type: 'choice',
    label: 'Display mode',
    choices: [
      ['visible', 'Visible layers'],
      ['all', 'All layers'],
      ['index', 'Only the layer with the specified index'],
    ],
    group: 'Appearance',
  },
  {
    name: 'layerIndex',
    type: 'number',
    label: 'Layer index to display',
    description: 'If "index" is selected as the display mode, this is the index of the layer to display.',
    group: 'Appearance',
  },
  {
    name: 'levelIndex',
    type: 'number',
    label: 'Level index to display',
    description: 'Select which level to render via its index (LDtk)',
    group: 'Appearance',
  },
  {
    name: 'animationSpeedScale',
    type: 'number',
    fallback: 1,
    label: 'Animation speed scale',
    group: 'Animation',
  },
  { name: 'animationFps', type: 'number', fallback: 4, label: 'Animation FPS', group: 'Animation' },
  { ...classFilterRow, group: 'Collision' },
  { name: 'isCollisionMaskEnabled', type: 'boolean', label: 'Enable collision', group: 'Collision' },
];

const mapParameters = [{ type: 'tilemapResource', label: 'Tilemap file (Tiled or LDtk)' }];
const tilesetParameters = [{ type: 'tilesetResource', label: 'Tileset JSON file' }];
const modeParameters = [
  { type: 'stringWithSelector', label: 'Display mode', extraInfo: '["visible", "all", "index"]' },
];

/** A condition, an action and an expression, each with a description of its own. */
function numberRows(
  name: string,
  member: string,
  texts: { fullName: string; sentence: string },
  [compare, set, get]: [string, string, string],
  [comparedLabel, setLabel]: string[] = [],
): InstructionRow[] {
  const getter = `get${member}`;
  const common = { ...texts, name, icon, call: getter };
  return [
    { ...common, kind: 'condition', description: compare, operand: { type: 'number', label: comparedLabel } },
    {
      ...common,
      kind: 'action',
      name: `Set${name}`,
      description: set,
      operand: { type: 'number', label: setLabel },
      call: `set${member}`,
      getter,
    },
    { ...common, kind: 'number', description: get },
  ];
}

const rows: InstructionRow[] = [
  {
    kind: 'condition',
    name: 'TilemapJsonFile',
    fullName: 'Tilemap file (Tiled or LDtk)',
    description: 'Check the tilemap file (Tiled or LDtk) being used.',
    sentence: 'The tilemap file of _PARAM0_ is _PARAM1_',
    icon,
    parameters: mapParameters,
    call: 'isTilemapJsonFile',
  },
  {
    kind: 'action',
    name: 'SetTilemapJsonFile',
    fullName: 'Tilemap file (Tiled or LDtk)',
    description:
      'Set the Tiled or LDtk file containing the Tilemap data to display. This is usually the main file exported from Tiled/LDtk.',
    sentence: 'Set the tilemap file of _PARAM0_ to _PARAM1_',
    icon,
    parameters: mapParameters,
    call: 'setTilemapJsonFile',
  },
  { ...tilesetFileTexts.condition, kind: 'condition', icon, parameters: tilesetParameters },
  { ...tilesetFileTexts.action, kind: 'action', icon, parameters: tilesetParameters },
  {
    kind: 'condition',
    name: 'DisplayMode',
    fullName: 'Display mode',
    description: 'Compare the value of the display mode.',
    sentence: 'The display mode of _PARAM0_ is _PARAM1_',
    icon,
    parameters: modeParameters,
    call: 'isDisplayMode',
  },
  {
    kind: 'action',
    name: 'SetDisplayMode',
    fullName: 'Display mode',
    description: 'Set the display mode',
    sentence: 'Set the display mode of _PARAM0_ to _PARAM1_',
    icon,
    parameters: modeParameters,
    call: 'setDisplayMode',
  },
  ...numberRows(
    'LayerIndex',
    'DisplayedLayerIndex',
    { fullName: 'Layer index', sentence: 'the layer index' },
    [
      'Compare the value of the layer index.',
      'Set the layer index of the Tilemap.',
      'Get the layer index being displayed',
    ],
  ),
  {
    kind: 'readOnlyValue',
    name: 'LevelIndex',
    fullName: 'Level index',
    description: 'the level index being displayed.',
    sentence: 'the level index',
    icon,
    call: 'getLevelIndex',
  },
  ...numberRows(
    'AnimationSpeedScale',
    'AnimationSpeedScale',
    { fullName: 'Animation speed scale', sentence: 'the animation speed scale' },
    [
      'Compare the animation speed scale.',
      'Set the animation speed scale of the Tilemap.',
      'Get the Animation speed scale',
    ],
    ['Speed scale to compare to (1 by default)', 'Speed scale (1 by default)'],
  ),
  ...numberRows(
    'AnimationFps',
    'AnimationFps',
    { fullName: 'Animation speed (FPS)', sentence: 'the animation speed (FPS)' },
    [
      'Compare the animation speed.',
      'Set the animation speed of the Tilemap.',
      'Get the animation speed (in frames per second)',
    ],
    ['Animation speed to compare to (in frames per second)', 'Animation speed (in frames per second)'],
  ),
  ...olderSizeRows('action'),
];

export function declareExternalTileMap(
  extension: PlatformExtension,
  vn: CoreLibrary,
  translate: Translate,
): void {
  const object = extension
    .addObject(
      'TileMap',
      translate('External Tilemap (Tiled/LDtk)'),
      translate('Tilemap imported from external editors like LDtk or Tiled.'),
      icon,
      makeObjectImplementation(vn, translate, { content, rows: properties }),
    )
    .setCategory('Advanced')
    .addDefaultBehavior('TileMap::TileMapBehavior');
  orderPropertyGroups(object, translate, properties);
  addCapabilities(object, 'Resizable', 'Scalable', 'Opacity');
  addScripts(
    object,
    'TileMap',
    'collision/TransformedTileMap',
    'AbstractTileMapRuntimeObject',
    'tilemapruntimeobject',
    'TileMapRuntimeManager',
    'tilemapruntimeobject-renderer',
    'zlib-inflate',
    'helper/TileMapHelper',
  );
  declareInstructions(object, vn, translate, {
    before: [{ type: 'object', label: 'Tile map', extraInfo: 'TileMap' }],
    rows,
  });
}
