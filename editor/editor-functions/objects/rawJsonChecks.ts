/** What is refused in a configuration that an AI has written. Checks return their messages. */
import type { EventsBasedObject, Project, vnObject } from '@core/library';
import { isRecord } from '@core/tables/isRecord';
import { quoteNames } from '../model/results';
import { computeTileMapAtlasGrid, suggestImageResourceName } from '../resources/images';
import {
  asRecord,
  getAnimations,
  getChildOverrides,
  getFramePoints,
  getFrames,
  getMissingNames,
  getName,
  getPointNames,
  type Json,
  reservedPointNames,
  toConfigurationJson,
} from './configurationJson';

/** The path of the first number that is too large, or of the first reserved key. */
export function findUnstorableValue(value: unknown, path: string): string | undefined {
  // JSON text such as `1e999` parses to Infinity, which JSON can't write back: `JSON.stringify`
  // turns it into null. Strings, booleans and null can't fail here.
  if (typeof value === 'number') return Number.isFinite(value) ? undefined : path;
  if (typeof value !== 'object' || value === null) return undefined;
  // The walk is depth first in entry order and stops at the first fault. With the path `json`, `{
  // content: { sizes: [1, Infinity] } }` gives `json.content.sizes[1]`.
  for (const [key, item] of Object.entries(value)) {
    const itemPath = Array.isArray(value) ? `${path}[${key}]` : `${path}.${key}`;
    // `in` also sees what `Object.prototype` holds, so keys such as `constructor`, `toString` or
    // `__proto__` are reported without looking at their value.
    const found = key in Object.prototype ? itemPath : findUnstorableValue(item, itemPath);
    // Testing for truth is enough: an item path holds at least a dot or a bracket, so it is not
    // empty.
    if (found) return found;
  }
  return undefined;
}

/**
 * Compares the top level and the keys directly under `content`, and nothing deeper. If `content`
 * was `{ a, b }` and is written as `{ a }`, the result has `content.b`.
 */
export const findMissingKeys = (current: Json, written: Json): string[] => [
  ...getMissingNames(Object.keys(current), Object.keys(written)),
  ...getMissingNames(Object.keys(asRecord(current.content)), Object.keys(asRecord(written.content))).map(
    (key) => `content.${key}`,
  ),
];

/** The frames of the object and of its child overrides. */
const getLocatedFrames = (json: Json) =>
  [['', json] as const, ...getChildOverrides(json)].flatMap(([child, configuration]) =>
    getFrames(configuration).map(({ animationName, frame }) => ({
      frame,
      location: `animation "${animationName}"${child && ` of child "${child}"`}`,
    })),
  );

type Vertex = { x: number; y: number };

/**
 * `Number.isFinite` doesn't convert, so `"12"` is refused as a coordinate. Extra keys beside x and
 * y are accepted.
 */
const isVertex = (value: unknown) => isRecord(value) && Number.isFinite(value.x) && Number.isFinite(value.y);
/**
 * `every` is true for an empty list, so an empty mask and a polygon without vertices both pass.
 * The number of vertices is judged later, by `checkFrame`.
 */
const isMask = (value: unknown): value is Vertex[][] =>
  Array.isArray(value) && value.every((polygon) => Array.isArray(polygon) && polygon.every(isVertex));

/**
 * The name is looked up before the resource is fetched, so `getResource` is called just for names
 * that exist. A resource of another kind, such as a sound, doesn't count.
 */
const isImage = (project: Project, name: string): boolean => {
  const resources = project.getResourcesManager();
  return resources.hasResource(name) && resources.getResource(name).getKind() === 'image';
};

/** Before the core library reads it. Also fills in the grid of a tile map. */
export async function checkWrittenJson(project: Project, type: string, written: Json): Promise<string[]> {
  // Found for a custom object's type only. For other types the children and variant checks are
  // skipped.
  const customObject = project.findEventsBasedObject(type);
  // Ends as false, null or a message, and the first two add nothing to the result. The check waits
  // for the atlas grid and may write it into `written.content`, so the caller must go on with this
  // same `written` object.
  const tileMapProblem =
    type === 'TileMap::SimpleTileMap' &&
    isRecord(written.content) &&
    (await checkTileMap(project, written.content));
  // Problems from the separate checks are returned together, so one answer can list several. A
  // frame without a `customCollisionMask` key is accepted; one with the key set to null is not.
  return [
    ...getLocatedFrames(written)
      .filter(({ frame }) => 'customCollisionMask' in frame && !isMask(frame.customCollisionMask))
      .map(
        ({ location }) =>
          `The frames of ${location} have a \`customCollisionMask\` that is not a list of polygons, each being a list of vertices {x, y} with number coordinates.`,
      ),
    ...(customObject ? checkCustomObjectChildrenContent(customObject, type, written) : []),
    ...(tileMapProblem ? [tileMapProblem] : []),
  ];
}

function* checkCustomObjectChildrenContent(customObject: EventsBasedObject, type: string, written: Json) {
  // The defaults replace undefined only: a null `childrenContent` or `variant` still reaches the
  // checks.
  const { childrenContent = {}, variant = '' } = written;
  if (!isRecord(childrenContent)) yield '`childrenContent` must be an object.';
  for (const [key, value] of Object.entries(asRecord(childrenContent))) {
    // An unknown child gets this message alone; the form of its value is checked just for children
    // that exist.
    if (!customObject.getObjects().hasObjectNamed(key))
      yield `\`childrenContent\` has "${key}", which is not a child of "${type}".`;
    else if (!isRecord(value)) yield `\`childrenContent.${key}\` must be the configuration of the child.`;
  }
  // The type is tested first, so a number or an object never reaches `hasVariantNamed`.
  if (variant !== '' && !(typeof variant === 'string' && customObject.getVariants().hasVariantNamed(variant)))
    yield `\`variant\` must be "" (the default variant) or the name of a variant of "${type}".`;
}

/**
 * Zero is accepted. Strings, fractions, NaN and Infinity fail `Number.isInteger`.
 */
const isCount = (value: unknown): value is number => Number.isInteger(value) && (value as number) >= 0;

/**
 * Returns the first problem, or null. The order matters: the tile size is needed to compute the
 * grid, and the grid to know which tile ids exist.
 */
async function checkTileMap(project: Project, content: Json): Promise<string | null> {
  const { tileSize, tilesWithHitBox } = content;
  if (typeof tileSize !== 'number' || tileSize <= 0) return '`content.tileSize` must be a positive number.';
  const atlasImage = String(content.atlasImage);
  // With an empty atlas name no grid is computed, and the counts that were written are the ones
  // checked below.
  if (atlasImage) {
    if (!isImage(project, atlasImage))
      return `\`content.atlasImage\` "${atlasImage}" is not an image resource of the project.${suggestImageResourceName(project, atlasImage)}`;
    const result = await computeTileMapAtlasGrid({ project, atlasImage, tileSize });
    if (!result.success) return result.error;
    // Changes the caller's JSON. It must come before the counts are read, since the grid's values
    // replace those the AI wrote under the same keys.
    Object.assign(content, result.grid);
  }
  const { columnCount, rowCount } = content;
  if (!isCount(columnCount) || !isCount(rowCount))
    return '`content.columnCount` and `content.rowCount` must be non-negative integers.';
  if (typeof tilesWithHitBox !== 'string')
    return '`content.tilesWithHitBox` must be a string of tile ids separated by commas.';
  // Ids run from 0 to `count - 1`. With 4 columns and 3 rows, `"0, 11, 12"` has one bad id: 12.
  const count = columnCount * rowCount;
  // Empty entries are dropped, so an empty string or a trailing comma is fine. The pattern refuses
  // forms that `Number` alone would accept, such as `1e1` or `1.0`.
  const badIds = tilesWithHitBox
    .split(',')
    .map((id) => id.trim())
    .filter((id) => id && !(/^\d+$/.test(id) && Number(id) < count));
  return badIds.length > 0
    ? `\`content.tilesWithHitBox\` has ids that are not tiles of the atlas (0 to ${count - 1}): ${badIds.slice(0, 5).join(', ')}.`
    : null;
}

/** Compares what the core library kept of the written JSON with the current configuration. */
export function* checkKeptJson(
  project: Project,
  object: vnObject,
  current: Json,
  kept: Json,
  lock: string | null,
) {
  // Pairs each override that was kept with what the child has now, even if the object had no
  // override for it until this change.
  const children = getChildOverrides(kept).map(([name, override]) => ({
    name,
    override,
    before: getCurrentChildJson(project, object, current, name),
  }));
  // Faults that the user's own frames have must not block other changes.
  const unchangedFrames = new Set(
    [current, ...children.map(({ before }) => before)]
      .flatMap(getLocatedFrames)
      .map(({ frame }) => JSON.stringify(frame)),
  );
  // Frames are compared by their JSON text, not their place. A faulty frame that the user already
  // had can therefore move to another animation without being reported, but any edit to it brings
  // the checks back.
  for (const { frame, location } of getLocatedFrames(kept))
    if (!unchangedFrames.has(JSON.stringify(frame)))
      yield* checkFrame(project, frame, `A frame of ${location}`);
  yield* checkAnimationNamesChange(getAnimations(current), getAnimations(kept), lock);
  yield* checkPointNamesChange(getPointNames(current), getPointNames(kept), lock);
  for (const { name, override, before } of children) {
    // Two missing values compare as equal, so a child without nested children passes.
    if (JSON.stringify(override.childrenContent) !== JSON.stringify(before.childrenContent))
      yield `\`childrenContent.${name}.childrenContent\` can't change here: change the configuration of the child custom object itself.`;
    // Children are locked whatever `lock` is, so their changed names get the lock message and
    // never a suggestion to rename.
    const childLock = `in \`childrenContent.${name}\` (the events of the custom object use the child's names)`;
    yield* checkAnimationNamesChange(getAnimations(before), getAnimations(override), childLock);
    yield* checkPointNamesChange(getPointNames(before), getPointNames(override), childLock);
  }
}

/**
 * Looks for the child's present state from the most specific place to the least: the object's own
 * override, the child in the chosen variant, then the child in the custom object itself. An
 * unknown child gives an empty configuration.
 */
function getCurrentChildJson(project: Project, object: vnObject, current: Json, name: string): Json {
  const override = asRecord(current.childrenContent)[name];
  if (isRecord(override)) return override;
  const customObject = project.findEventsBasedObject(object.getType());
  const variants = customObject?.getVariants();
  const variantName = String(current.variant);
  const variant = variants?.hasVariantNamed(variantName) ? variants.getVariant(variantName) : null;
  const child = variant?.getObjects().findObject(name) ?? customObject?.getObjects().findObject(name);
  return child ? toConfigurationJson(child.getConfiguration()) : {};
}

function* checkFrame(project: Project, frame: Json, subject: string) {
  // A frame without an image is checked under an empty name, and so is reported like a missing
  // resource.
  const image = String(frame.image ?? '');
  if (!isImage(project, image))
    yield `${subject} uses "${image}", which is not an image resource of the project.${suggestImageResourceName(project, image)}`;
  // A malformed mask is treated as empty here, because `checkWrittenJson` is where its form is
  // reported.
  for (const polygon of isMask(frame.customCollisionMask) ? frame.customCollisionMask : []) {
    if (polygon.length < 3) yield `${subject} has a collision polygon with less than 3 vertices.`;
    else if (!isConvexPolygon(polygon))
      yield `${subject} has a collision polygon that is not convex (split it into convex polygons).`;
  }
  for (const name of getFramePoints(frame).map(getName))
    if (!name || reservedPointNames.includes(name))
      yield `${subject} has a point named "${name}": use a non-empty name other than "Origin", "Center" (\`originPoint\`/\`centerPoint\` are these).`;
}

/** Stricter than the sprite editor: a polygon without area, or with a repeated vertex, isn't convex. */
function isConvexPolygon(vertices: readonly Vertex[]): boolean {
  // A polygon is convex if its corners all turn the same way and the turns add up to one full
  // circle. The unit square has four turns of π/2, so 2π. A five-pointed star drawn in one stroke
  // also turns one way, but its total is 4π, so it is refused.
  const orientations = new Set<number>();
  let totalTurn = 0;
  for (const [index, a] of vertices.entries()) {
    // The modulo closes the polygon: the last corners use the first vertices again.
    const b = vertices[(index + 1) % vertices.length]!;
    const c = vertices[(index + 2) % vertices.length]!;
    // The sign tells which way the path turns at `b`. Zero means that the three vertices are in
    // line, which is allowed between real corners.
    const cross = (b.x - a.x) * (c.y - b.y) - (b.y - a.y) * (c.x - b.x);
    // `atan2` of the cross and dot products is the signed angle between the two edges, whatever
    // their lengths.
    totalTurn += Math.atan2(cross, (b.x - a.x) * (c.x - b.x) + (b.y - a.y) * (c.y - b.y));
    if (cross !== 0) orientations.add(Math.sign(cross));
  }
  // Size 0 means that no corner turns (no area), size 2 that turns go both ways. The inner
  // `Math.abs` accepts both drawing directions, and the tolerance absorbs rounding in the sum.
  return orientations.size === 1 && Math.abs(Math.abs(totalTurn) - 2 * Math.PI) < 1e-6;
}

/** Removing one name and adding another is probably a rename, which events wouldn't follow. */
function* checkAnimationNamesChange(before: Json[], after: Json[], lock: string | null) {
  // The comparison includes order. Without a lock, a plain reordering still passes, since no name
  // is then removed or added.
  const [oldNames, newNames] = [before.map(getName), after.map(getName)];
  if (JSON.stringify(oldNames) === JSON.stringify(newNames)) return;
  if (lock) {
    yield `Animation names and order can't change ${lock} (only their content).`;
    return;
  }
  const [removed, added] = [getMissingNames(oldNames, newNames), getMissingNames(newNames, oldNames)];
  // Only removing, or only adding, is not ambiguous and is allowed.
  if (removed.length === 0 || added.length === 0) return;

  // `delete` returns true once per name, so a new name is suggested for one removed animation at
  // most.
  const unsuggested = new Set(added);
  const getContent = (animation?: Json) => JSON.stringify({ ...animation, name: '' });
  const items = removed.map((oldName) => {
    const index = oldNames.indexOf(oldName);
    const sameContent = after.filter((animation) => getContent(animation) === getContent(before[index]));
    // Tries the name now at the same index, then the names of animations with identical content.
    // From `Idle, Run` to `Idle, Walk`, index 1 suggests `Walk`. If `Walk` was also moved first,
    // index 1 holds `Idle`, which was not added, and the equal content finds `Walk`.
    const newName = [newNames[index] ?? '', ...sameContent.map(getName)].find((name) =>
      unsuggested.delete(name),
    );
    return `{ old_name: ${JSON.stringify(oldName)}, new_name: ${newName ? JSON.stringify(newName) : '<its new name>'}, index: ${index} }`;
  });
  // `indexOf` gives just the first animation of a shared name, so the message has to warn that
  // such a name is ambiguous.
  const shared = removed.filter((name) => oldNames.indexOf(name) !== oldNames.lastIndexOf(name));
  const sharedNote =
    shared.length > 0
      ? ` Several animations are named ${quoteNames(shared)}: renaming one of them does not update the events.`
      : '';
  yield `Animations ${quoteNames(removed)} were removed while ${quoteNames(added)} were added. To rename, first call \`change_object_properties_effects\` with \`renamed_animations: [${items.join(', ')}]\` (it updates the events), then write \`raw_json\` again. To really remove them, remove them in one call and add the new ones in another.${sharedNote}`;
}

function* checkPointNamesChange(oldNames: string[], newNames: string[], lock: string | null) {
  // Unlike animations, points are compared without their order, even under a lock.
  const [removed, added] = [getMissingNames(oldNames, newNames), getMissingNames(newNames, oldNames)];
  if (lock && removed.length + added.length > 0)
    yield `Point names can't change ${lock} (only their coordinates).`;
  else if (removed.length > 0 && added.length > 0)
    yield `Points ${quoteNames(removed)} were removed and ${quoteNames(added)} added in the same call: to rename, use \`renamed_points\` (it updates the events); otherwise remove and add in separate calls.`;
}
