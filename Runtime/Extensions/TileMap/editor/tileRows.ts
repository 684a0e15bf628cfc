import type { InstructionRow } from '@core/tables/instructionTable';
import { icon } from './sharedRows';

const numbers = (...labels: string[]) => labels.map((label) => ({ type: 'number', label }));

/** The two ways in which events point at a tile. */
const onScene = {
  where: 'at position',
  coordinates: 'scene coordinates',
  suffix: 'AtPosition',
  parameters: numbers('Position X', 'Position Y'),
};
const onGrid = {
  where: 'on the grid',
  coordinates: 'grid coordinates',
  suffix: 'AtGridCoordinates',
  parameters: numbers('Grid X', 'Grid Y'),
};
type Place = typeof onScene;

const flipOnX = { axis: 'X', way: 'horizontally' };
const flipOnY = { axis: 'Y', way: 'vertically' };
const flipLook = (axis: string) => ({
  group: 'Effects',
  icon: `res/actions/flip${axis}24.png`,
  smallIcon: `res/actions/flip${axis}.png`,
});

/** Reading and changing tiles. On a behavior, the parameters come one later than on an object. */
export function makeTileRows(owner: 'object' | 'behavior'): InstructionRow[] {
  const isScoped = owner === 'behavior';
  const parameter = (index: number) => `_PARAM${index + Number(isScoped)}_`;
  const at = ({ coordinates }: Place, first = 1) =>
    `at ${coordinates} ${parameter(first)} ; ${parameter(first + 1)}`;
  const action = isScoped ? 'scopedAction' : 'action';

  const changeRows = (place: Place, idName: string, idSentence: string): InstructionRow[] => {
    const { where, coordinates, suffix, parameters } = place;
    return [
      {
        kind: 'value',
        name: idName,
        fullName: `Tile (${where})`,
        description: `the id of the tile at the ${coordinates}`,
        sentence: `${idSentence} ${at(place, 3)}`,
        icon,
        parametersAfterOperand: parameters,
        call: `setTile${suffix}`,
        getter: `getTile${suffix}`,
      },
      ...[flipOnY, flipOnX].map(
        ({ axis, way }): InstructionRow => ({
          ...flipLook(axis),
          kind: action,
          name: `FlipTileOn${axis}${suffix}`,
          fullName: `Flip tile ${way} (${where})`,
          description: `Flip tile ${way} at ${coordinates}.`,
          sentence: `Flip tile ${way} in _PARAM0_ ${at(place)}: ${parameter(3)}`,
          parameters: [...parameters, { type: 'yesorno', label: `Flip ${way}`, default: 'false' }],
          call: `flipTileOn${axis}${suffix}`,
        }),
      ),
      {
        kind: action,
        name: `RemoveTile${suffix}`,
        fullName: `Remove tile (${where})`,
        description: `Remove the tile at the ${coordinates}.`,
        sentence: `Remove tile in _PARAM0_ ${at(place)}`,
        icon,
        parameters,
        call: `removeTile${suffix}`,
      },
    ];
  };
  const flippedRows = (place: Place) =>
    [flipOnX, flipOnY].map(
      ({ axis, way }): InstructionRow => ({
        ...flipLook(axis),
        kind: isScoped ? 'scopedCondition' : 'condition',
        name: `IsTileFlippedOn${axis}${place.suffix}`,
        fullName: `Tile flipped ${way} (${place.where})`,
        description: `Check if tile at ${place.coordinates} is flipped ${way}.`,
        sentence: `The tile in _PARAM0_ ${at(place)} is flipped ${way}`,
        parameters: place.parameters,
        call: `isTileFlippedOn${axis}${place.suffix}`,
      }),
    );

  return [
    ...['X', 'Y'].map(
      (axis): InstructionRow => ({
        kind: 'number',
        name: `TileCenter${axis}`,
        fullName: `Scene ${axis} coordinate of tile`,
        description: `Get the scene ${axis} position of the center of the tile.`,
        icon,
        parameters: onGrid.parameters,
        call: `getScene${axis}CoordinateOfTileCenter`,
      }),
    ),
    ...(
      [
        ['X', 'Column'],
        ['Y', 'Row'],
      ] as const
    ).map(
      ([axis, line]): InstructionRow => ({
        kind: 'number',
        name: `Grid${axis}`,
        fullName: `Tile map grid ${line.toLowerCase()} coordinate`,
        description: `Get the grid ${line.toLowerCase()} coordinates in the tile map corresponding to the scene coordinates.`,
        icon,
        parameters: onScene.parameters,
        call: `get${line}IndexAtPosition`,
      }),
    ),
    ...changeRows(onScene, 'TileIdAtPosition', 'the tile id in _PARAM0_'),
    ...changeRows(onGrid, 'TileIdAtGrid', 'the tile id'),
    ...[onScene, onGrid].flatMap(flippedRows),
    ...(
      [
        ['Row', 'Height'],
        ['Column', 'Width'],
      ] as const
    ).map(
      ([line, side]): InstructionRow => ({
        kind: 'value',
        name: `Grid${line}Count`,
        fullName: `Grid ${line.toLowerCase()} count`,
        description: `the grid ${line.toLowerCase()} count in the tile map`,
        sentence: `the grid ${line.toLowerCase()} count`,
        group: 'Size',
        icon: `res/actions/scale${side}24_black.png`,
        call: `setGrid${line}Count`,
        getter: `getGrid${line}Count`,
      }),
    ),
  ];
}
