/*
 * Builds the table entries through which events read, flip, replace and remove single tiles and
 * change the size of the grid. A tile is addressed by scene position or by grid cell, so two
 * records hold the words, parameters and name suffix of each way, and the same builders run once
 * for each record. `tileSections` joins the results with the conversions between both kinds of
 * coordinates.
 */
import { number, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { icon } from './sharedRows';

/** The two ways in which events point at a tile. */
const onScene = {
  where: 'at position',
  coordinates: 'scene coordinates',
  suffix: 'AtPosition',
  parameters: { x: number('Position X'), y: number('Position Y') },
};
/**
 * Uses the parameter names `x` and `y` like `onScene`, because the shared sentences contain `{x}`
 * and `{y}`.
 */
const onGrid = {
  where: 'on the grid',
  coordinates: 'grid coordinates',
  suffix: 'AtGridCoordinates',
  parameters: { x: number('Grid X'), y: number('Grid Y') },
};
/**
 * Taken from `onScene`, so a field added there must be added to `onGrid` as well, or the builders
 * no longer accept it.
 */
type Place = typeof onScene;
/**
 * Only `coordinates` is filled in here. `{x}` and `{y}` stay in the text as placeholders: "at grid
 * coordinates {x} ; {y}".
 */
const at = ({ coordinates }: Place) => `at ${coordinates} {x} ; {y}`;

const flipOnX = { axis: 'X', way: 'horizontally' };
const flipOnY = { axis: 'Y', way: 'vertically' };
const flipLook = (axis: string) => ({
  group: 'Effects',
  icon: `res/actions/flip${axis}24.png`,
  smallIcon: `res/actions/flip${axis}.png`,
});

/**
 * `idName` is passed in because it can't be derived from the suffix: on the grid the key is
 * `TileIdAtGrid`, while the methods are `getTileAtGridCoordinates` and `setTileAtGridCoordinates`.
 */
const makeChangeSections = (place: Place, idName: string, idSentence: string): Section[] => {
  const { where, coordinates, suffix, parameters } = place;
  return [
    {
      icon,
      values: {
        [idName]: {
          name: `Tile (${where})`,
          subject: `the id of the tile at the ${coordinates}`,
          sentence: `${idSentence} ${at(place)}`,
          options: parameters,
          get: `getTile${suffix}`,
          set: `setTile${suffix}`,
        },
      },
    },
    ...[flipOnY, flipOnX].map(
      ({ axis, way }): Section => ({
        ...flipLook(axis),
        actions: {
          [`FlipTileOn${axis}${suffix}`]: {
            name: `Flip tile ${way} (${where})`,
            help: `Flip tile ${way} at ${coordinates}.`,
            sentence: `Flip tile ${way} in {object} ${at(place)}: {flip}`,
            parameters: { ...parameters, flip: yesNo(`Flip ${way}`, 'false') },
            call: `flipTileOn${axis}${suffix}`,
          },
        },
      }),
    ),
    {
      icon,
      actions: {
        [`RemoveTile${suffix}`]: {
          name: `Remove tile (${where})`,
          help: `Remove the tile at the ${coordinates}.`,
          sentence: `Remove tile in {object} ${at(place)}`,
          parameters,
          call: `removeTile${suffix}`,
        },
      },
    },
  ];
};

/**
 * Each axis needs a section of its own, since the icon belongs to the section and not to the
 * entry.
 */
const makeFlippedSections = (place: Place) =>
  [flipOnX, flipOnY].map(
    ({ axis, way }): Section => ({
      ...flipLook(axis),
      conditions: {
        [`IsTileFlippedOn${axis}${place.suffix}`]: {
          name: `Tile flipped ${way} (${place.where})`,
          help: `Check if tile at ${place.coordinates} is flipped ${way}.`,
          sentence: `The tile in {object} ${at(place)} is flipped ${way}`,
          parameters: place.parameters,
          call: `isTileFlippedOn${axis}${place.suffix}`,
        },
      },
    }),
  );

/**
 * Goes from the grid to the scene, hence the grid parameters. `gridCoordinate` goes the other way
 * and takes scene parameters.
 */
const centerOfTile = (axis: string) => ({
  name: `Scene ${axis} coordinate of tile`,
  help: `Get the scene ${axis} position of the center of the tile.`,
  parameters: onGrid.parameters,
  call: `getScene${axis}CoordinateOfTileCenter`,
});
const gridCoordinate = (line: 'Column' | 'Row') => ({
  name: `Tile map grid ${line.toLowerCase()} coordinate`,
  help: `Get the grid ${line.toLowerCase()} coordinates in the tile map corresponding to the scene coordinates.`,
  parameters: onScene.parameters,
  call: `get${line}IndexAtPosition`,
});
/**
 * `side` only picks the icon, while `line` makes the names: 'Row' gives `GridRowCount` with
 * `getGridRowCount`. Rows go with 'Height', as more of them make the map taller.
 */
const makeCountSection = (line: 'Column' | 'Row', side: 'Width' | 'Height'): Section => ({
  group: 'Size',
  icon: `res/actions/scale${side}24_black.png`,
  values: {
    [`Grid${line}Count`]: {
      name: `Grid ${line.toLowerCase()} count`,
      subject: `the grid ${line.toLowerCase()} count in the tile map`,
      sentence: `the grid ${line.toLowerCase()} count`,
      get: `getGrid${line}Count`,
      set: `setGrid${line}Count`,
    },
  },
});

/** Reading and changing tiles. */
export const tileSections: readonly Section[] = [
  {
    icon,
    numbers: {
      TileCenterX: centerOfTile('X'),
      TileCenterY: centerOfTile('Y'),
      GridX: gridCoordinate('Column'),
      GridY: gridCoordinate('Row'),
    },
  },
  ...makeChangeSections(onScene, 'TileIdAtPosition', 'the tile id in {object}'),
  ...makeChangeSections(onGrid, 'TileIdAtGrid', 'the tile id'),
  ...[onScene, onGrid].flatMap(makeFlippedSections),
  makeCountSection('Row', 'Height'),
  makeCountSection('Column', 'Width'),
];
