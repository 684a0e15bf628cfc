/** Reads the serialized configuration of an object, wherever its type keeps animations. It may be an AI's. */
import type { ObjectConfiguration } from '@core/library';
import { isRecord } from '@core/tables/isRecord';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import type { ResolvedScope } from '../scopes/resolveScope';

export type Json = Record<string, unknown>;

export const reservedPointNames = ['Origin', 'Center'];

export const toConfigurationJson = (configuration: ObjectConfiguration): Json =>
  serializeToJSObject(configuration) as Json;

/**
 * Lets nested lookups go on without checks: if `content` is missing or is a string, its
 * `animations` is just undefined.
 */
export const asRecord = (value: unknown): Json => (isRecord(value) ? value : {});
/**
 * Entries that are not records are dropped, so a position in the result can differ from the one in
 * the raw list.
 */
const getRecords = (list: unknown): Json[] => (Array.isArray(list) ? list.filter(isRecord) : []);

/**
 * A missing or null name becomes the empty string, and a number becomes its text.
 */
export const getName = ({ name }: Json): string => String(name ?? '');

/**
 * The first of the three places that holds an array wins, even if that array is empty. With none,
 * there are no animations.
 */
export const getAnimations = (json: Json): Json[] =>
  getRecords(
    [asRecord(json.animatable).animations, json.animations, asRecord(json.content).animations].find(
      Array.isArray,
    ),
  );

/**
 * Keeps order, duplicates and empty names, because callers compare the names position by position.
 */
export const getAnimationNames = (json: Json): string[] => getAnimations(json).map(getName);

/**
 * Flattens animations, directions and sprites into one list. Each frame carries the name of its
 * animation, which could not be found from the frame itself.
 */
export const getFrames = (json: Json): { animationName: string; frame: Json }[] =>
  getAnimations(json).flatMap((animation) =>
    getRecords(animation.directions)
      .flatMap((direction) => getRecords(direction.sprites))
      .map((frame) => ({ animationName: getName(animation), frame })),
  );

export const getFramePoints = (frame: Json): Json[] => getRecords(frame.points);
export const getPoints = (json: Json): Json[] =>
  getFrames(json).flatMap(({ frame }) => getFramePoints(frame));
/**
 * Distinct over all frames of all animations: a point removed from one frame but present in
 * another still counts as existing.
 */
export const getPointNames = (json: Json): string[] => [...new Set(getPoints(json).map(getName))];

/** By the name of the child. */
export const getChildOverrides = (json: Json): [string, Json][] =>
  Object.entries(asRecord(json.childrenContent)).filter((entry): entry is [string, Json] =>
    isRecord(entry[1]),
  );

/** The distinct names that `others` lacks. */
export const getMissingNames = (names: readonly string[], others: readonly string[]): string[] =>
  [...new Set(names)].filter((name) => name && !others.includes(name));

/** Why the names of animations and points can't change in this scope, if they can't. */
export const getStructureLock = (scope: ResolvedScope): string | null =>
  scope.eventsBasedObjectVariant && !scope.isDefaultVariant
    ? 'in a named variant (the events of the custom object are shared by its variants)'
    : null;
