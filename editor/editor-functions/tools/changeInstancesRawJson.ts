/*
 * Defines the tool that replaces the raw data of placed instances, such as their animation, their
 * flips or their painted tiles. It works in two phases: it loads the atlases of the tile maps and
 * checks all the entries, gathering the errors, and only then writes, so one refused entry leaves
 * the project as it was. When tiles change on an object whose stored atlas grid differs from the
 * one computed from its image, that grid is updated too.
 */
import type { InitialInstance, vnObject } from '@core/library';
import { isObjectBeingEdited } from '@editor/project/objects/objectEdits';
import { setAtlasGrid } from '@editor/project/tileMap/tileSet';
import { untilAborted } from '@foundation/async/untilAborted';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { getObjectNames, instanceIdLength, selectInstances } from '../instances/instanceIds';
import { checkInstanceRawJsonShape, type InstanceRawJson } from '../instances/rawJson/InstanceRawJson';
import {
  applyInstanceRawJsonChange,
  changesAnything,
  changesTiles,
  checkInstanceRawJsonChange,
  type RawJsonChange,
} from '../instances/rawJson/rawJsonChange';
import { readTileMapAtlas, simpleTileMapType, type TileMapAtlas } from '../instances/rawJson/tileMapData';
import { warnIfRefused } from '../model/changeLists';
import { defineTool } from '../model/defineTool';
import { editAsTool } from '../model/editorChanges';
import { changesAndWarnings, getErrorMessage, quoteNames, refuse } from '../model/results';
import { getScopeLabel } from '../model/scopeArguments';
import { findObjectInScope } from '../objects/findObjects';
import { asInstancesScope, type InstancesScope, instancesScopeArgument } from '../scopes/instancesScope';
import { resolveWritableScope } from '../scopes/resolveScope';

const maxReportedErrors = 5;

const entry = z.strictObject({
  instance_id: z.string(),
  raw_json: z.string().describe('The whole `rawJson`, changed, as a string: `JSON.stringify(rawJson)`.'),
});

type Entry = z.output<typeof entry>;
/**
 * Keyed by the object itself, so the instances of one tile map share a single reading of its
 * image.
 */
type Atlases = Map<vnObject, TileMapAtlas>;

export const changeInstancesRawJson = defineTool({
  description:
    'Change the starting animation, the flips, the painted tiles or other custom properties of instances; all changes are applied, or none. Read `rawJson` with `describe_instances` (`include_raw_json`), change it, and pass it back. Example of a `rawJson`: {"numberProperties": [{"name": "animation", "value": 1}], "stringProperties": [], "flippedX": true, "flippedY": false, "flippedZ": false}. The tiles of a tile map are its string property "tilemap", itself JSON: {"tileWidth": 16, "tileHeight": 16, "dimX": 2, "dimY": 1, "layers": [{"id": 0, "alpha": 1, "tiles": [[0, -1]]}]}; -1 is empty, and a tile is row * columns + column in the atlas.',
  args: {
    scope: instancesScopeArgument,
    changes: z
      .array(entry)
      .min(1, {
        error: 'Nothing was changed: `changes` must be a non-empty list of {instance_id, raw_json}.',
      })
      .max(1000),
  },
  modifiesProject: true,
  renderForEditor: ({ args }) => ({
    text: msg('Change the starting animation, tiles, flips or other data of {0} instance(s) in {1}.', {
      0: args.changes.length,
      1: getScopeLabel(args.scope),
    }),
  }),
  async launchFunction({ project, args, toolsVersion, signal }) {
    const scope = asInstancesScope(resolveWritableScope(project, args.scope));
    // The only wait of the call, as images may have to be loaded. checkEntries looks the instances
    // up again after it, and from there on the code is synchronous, so nothing else can change the
    // project between the checks and the edits.
    const atlases = await untilAborted(readAtlases(scope, args.changes), signal);
    const changes = checkEntries(scope, args.changes, atlases);
    // Worked out before any write, while the entries can still be compared with the current data
    // of the instances.
    const regridded = getOutdatedAtlases(changes);
    // Entries that change nothing are dropped. If none is left, no edit is made and no line
    // reports a change.
    const effective = changes.filter(changesAnything);
    const lines: string[] = [];
    if (effective.length > 0) {
      editAsTool(
        { kind: 'instances', place: scope, instances: scope.initialInstances },
        () => effective.forEach(applyInstanceRawJsonChange),
        { changed: effective.map(({ instance }) => instance) },
      );
      lines.push(
        `Changed the data of ${effective.length} instance(s): ${quoteNames(effective.map(({ id }) => id))}.`,
      );
    }
    // Tile ids depend on the column count: row 1, column 2 is tile 6 in a grid of 4 columns, but
    // tile 10 in one of 8. The stored grid must therefore match the one the new tiles were checked
    // with.
    for (const [object, { storedGrid, grid }] of regridded) {
      editAsTool({ kind: 'objects', place: scope, object }, () =>
        setAtlasGrid(object.getConfiguration(), grid),
      );
      lines.push(
        `Updated the atlas grid of "${object.getName()}" from ${storedGrid.columnCount}x${storedGrid.rowCount} to ${grid.columnCount} columns and ${grid.rowCount} rows, as computed from its atlas image: the tiles already painted on its instances are read with it too (tile id = row * ${grid.columnCount} + column).`,
      );
    }
    return changesAndWarnings(lines, [], toolsVersion);
  },
});

function findInstances(scope: InstancesScope, entries: Entry[]): InitialInstance[] {
  // Ids that are too short are left out of the search; checkEntries then refuses them as unknown.
  const ids = entries.map((each) => each.instance_id).filter((id) => id.length >= instanceIdLength);
  return selectInstances(scope.initialInstances.instances, ids).selected;
}

async function readAtlases(scope: InstancesScope, entries: Entry[]): Promise<Atlases> {
  // An object that isn't found is skipped without an error here, because checkEntries refuses its
  // instance later with a clearer message. Objects that aren't simple tile maps get no atlas.
  const tileMaps = getObjectNames(findInstances(scope, entries))
    .flatMap((name) => findObjectInScope(scope, name) ?? [])
    .filter((object) => object.getType() === simpleTileMapType);
  return new Map(
    await Promise.all(
      tileMaps.map(async (object) => [object, await readTileMapAtlas(scope.project, object)] as const),
    ),
  );
}

/** The objects whose tiles change, and whose stored grid isn't that of their image. */
const getOutdatedAtlases = (changes: RawJsonChange[]): Atlases =>
  new Map(
    changes
      .filter(changesTiles)
      .flatMap(({ object, atlas }) =>
        atlas &&
        (atlas.grid.columnCount !== atlas.storedGrid.columnCount ||
          atlas.grid.rowCount !== atlas.storedGrid.rowCount)
          ? [[object, atlas] as const]
          : [],
      ),
  );

/** Throws unless every entry can be applied. */
function checkEntries(scope: InstancesScope, entries: Entry[], atlases: Atlases): RawJsonChange[] {
  // The instances are selected once for all entries, and each entry is then matched within this
  // smaller list.
  const candidates = findInstances(scope, entries);
  const changes: RawJsonChange[] = [];
  const errors: string[] = [];
  // A refusal ends the check of its own entry only. It is stored in the errors, so that one answer
  // can report several bad entries.
  for (const { instance_id: id, raw_json: text } of entries)
    warnIfRefused({ warnings: errors }, () => {
      // An id may be the start of the full one. Two matches are enough to decide: no first one
      // means unknown, and a second one means ambiguous.
      const [instance, other] =
        id.length < instanceIdLength ? [] : candidates.filter((each) => each.persistentUuid.startsWith(id));
      if (!instance)
        refuse(`No instance has the id "${id}" (use the \`id\` of the instance in \`describe_instances\`).`);
      if (other) refuse(`Several instances start with the id "${id}": use their full id.`);
      // Compares the instances rather than the ids, because a short id and a full id can name the
      // same instance. The two entries would then overwrite each other, in the order of the list.
      if (changes.some((change) => change.instance === instance))
        refuse(`Instance "${id}" is changed twice.`);
      const object =
        findObjectInScope(scope, instance.objectName) ??
        refuse(`Instance "${id}" has no object "${instance.objectName}".`);
      // The atlas is undefined for an object that isn't a simple tile map.
      const change = { id, instance, object, rawJson: parseRawJson(id, text), atlas: atlases.get(object) };
      errors.push(...checkInstanceRawJsonChange(scope.project, change));
      // Kept even if the line above has added errors, so that duplicates and outdated grids are
      // still detected for this instance. The errors prevent it from being applied.
      changes.push(change);
    });
  // Needs the complete list of changes, hence its place after the loop. The map has one key per
  // object, so ten changed instances of the same tile map give one error.
  for (const object of getOutdatedAtlases(changes).keys())
    if (isObjectBeingEdited(object))
      errors.push(
        `"${object.getName()}" is open in the object editor, which will update its atlas grid: ask the user to close it, then retry.`,
      );
  // With 8 errors, the first 5 are shown; all 8 count for the refusal.
  return errors.length > 0
    ? refuse(`Nothing was changed: ${errors.slice(0, maxReportedErrors).join(' ')}`)
    : changes;
}

function parseRawJson(id: string, text: string): InstanceRawJson {
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch (error) {
    refuse(`The \`raw_json\` of instance "${id}" is not valid JSON: ${getErrorMessage(error)}`);
  }
  // Reached only with parsed JSON, as refuse throws in the catch. The cast below rests on this
  // check of the shape.
  const problem = checkInstanceRawJsonShape(value);
  return problem
    ? refuse(
        `The \`raw_json\` of instance "${id}" is not a \`rawJson\` of \`describe_instances\`: ${problem}.`,
      )
    : (value as InstanceRawJson);
}
