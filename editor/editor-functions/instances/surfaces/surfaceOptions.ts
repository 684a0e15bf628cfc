/*
 * Describes the arguments that choose which objects count as surfaces, and turns them into the
 * object names that raycasts use. The schemas only check the form; `parseSurfaceOptions` looks
 * names up in the scope, replaces groups by their objects and refuses unknown names.
 */
import * as z from 'zod';
import { quoteNames, refuse } from '../../model/results';
import { getObjectsOfObjectOrGroup } from '../../objects/findObjects';
import type { InstancesScope } from '../../scopes/instancesScope';
import { splitOnCommas } from '../instanceIds';

export type Up = 'z' | '-y';

export interface SurfaceOptions {
  /**
   * Also decides which coordinate of a hit is its height: Z, or Y growing downwards.
   */
  up: Up;
  /** All objects when null. */
  includedObjectNames: string[] | null;
  /**
   * Empty when nothing is excluded. For the included names, an absent or blank argument gives null
   * instead, as an empty list would not mean "all".
   */
  excludedObjectNames: string[];
}

/**
 * Strict, so an `up` given where this schema is used is refused as an unknown key and not silently
 * ignored.
 */
export const surfaceArgumentWithoutUp = z.strictObject({
  include_objects: z
    .string()
    .optional()
    .describe(
      'Comma-separated objects or groups: only they are surfaces. By default all are, backgrounds too.',
    ),
  exclude_objects: z.string().optional().describe('Comma-separated objects or groups that are no surfaces.'),
});

/**
 * Stays strict through `extend`. The default of `up` is applied while parsing the options, so it
 * can still be undefined in `SurfaceArgument`.
 */
export const surfaceArgument = surfaceArgumentWithoutUp.extend({
  up: z.enum(['z', '-y']).optional().describe('For 3D objects: "z" (default), or "-y" in a side view.'),
});

export type SurfaceArgument = z.output<typeof surfaceArgument>;

function expandObjectNamesList(
  scope: InstancesScope,
  list: string | undefined,
  argumentName: string,
): string[] {
  const find = (name: string) =>
    getObjectsOfObjectOrGroup(scope.objectsContainer, scope.globalObjectsContainer, name);
  const names = splitOnCommas(list);
  // All names are looked up before any is expanded, so one refusal lists every unknown name.
  const unknownNames = names.filter((name) => !find(name));
  if (unknownNames.length > 0)
    refuse(
      `\`${argumentName}\`: ${scope.label} has no object or group named ${quoteNames(unknownNames)}. Nothing was changed.`,
    );
  // A group gives each of its objects. One that is named both directly and through a group appears
  // twice in the list.
  return names.flatMap((name) => find(name)?.objects ?? []).map((object) => object.getName());
}

/** Throws if it names an unknown object. */
export const parseSurfaceOptions = (
  scope: InstancesScope,
  argumentName: string,
  { up = 'z', include_objects: included, exclude_objects: excluded }: SurfaceArgument,
): SurfaceOptions => ({
  up,
  includedObjectNames: included?.trim()
    ? expandObjectNamesList(scope, included, `${argumentName}.include_objects`)
    : null,
  excludedObjectNames: expandObjectNamesList(scope, excluded, `${argumentName}.exclude_objects`),
});
