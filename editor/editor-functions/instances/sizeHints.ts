/** What results tell agents about sizes, and about custom objects that would show nothing. */
import type { EditorFunctionResult } from '../model/EditorFunction';
import type { ResolvedScope } from '../scopes/resolveScope';
import type { ObjectSizeInfo } from './objectSizes';

/**
 * `objectNames` may be empty, when the hint is about the edited scope and not about particular
 * objects.
 */
interface Hint {
  code: string;
  message: string;
  objectNames: string[];
}

/**
 * Appends to the hints already there and returns a copy, so several hints can be added in turn and
 * the given result keeps its own list.
 */
const addHint = (result: EditorFunctionResult, hint: Hint): EditorFunctionResult => ({
  ...result,
  hints: [...((result['hints'] as Hint[] | undefined) ?? []), hint],
});

/** Without the hints that an agent knows: the same ones come with each call about a text, for example. */
export function withoutKnownHints<Output extends Record<string, unknown>>(
  output: Output,
  isKnown: (message: string) => boolean,
): Output {
  const { hints } = output;
  // Without a list of hints, the same object is returned, not a copy.
  if (!Array.isArray(hints)) return output;
  // Hints are recognized by their whole message, not by their `code`. Two hints of the same code
  // whose messages name different scopes are therefore two different hints, and knowing one
  // doesn't hide the other.
  const news = (hints as Hint[]).filter(({ message }) => !isKnown(message));
  // With no news the key is set to undefined, which `JSON.stringify` leaves out, so no empty list
  // is written.
  return { ...output, hints: news.length > 0 ? news : undefined };
}

export function addObjectSizeInfo(
  result: EditorFunctionResult,
  objectSizeInfo: Record<string, ObjectSizeInfo | null>,
): EditorFunctionResult {
  // One missing dimension is enough, while objects without any info are passed over. For A: null
  // and B: {width: 100, height: null}, only B is named.
  const objectNames = Object.entries(objectSizeInfo)
    .filter(([, info]) => info && (info.width === null || info.height === null))
    .map(([name]) => name);
  // The sizes are attached in both cases; only the hint depends on there being an object without
  // size.
  const withSizes = { ...result, objectSizeInfo };
  if (objectNames.length === 0) return withSizes;
  return addHint(withSizes, {
    code: 'no-intrinsic-size',
    message:
      "These objects have no intrinsic size (width/height = null in `objectSizeInfo`). For precise placement of instance(s), set the instance's size (e.g.: via `instances_size` in `put_2d_instances`). Also check origin X;Y (if 0;0, it means the instance position defines the top-left, not the center).",
    objectNames,
  });
}

/** Empty, or a sentence to append to a message. */
export function getCustomObjectWithoutInstancesNotice({
  eventsBasedObjectVariant: variant,
  label,
}: ResolvedScope): string {
  // Undefined when the scope has no variant. That and a count of 0 both give the empty text below,
  // so scopes other than custom objects need no test of their own.
  const count = variant?.getObjects().getObjectsCount();
  // The sentence starts with a space, so that it can be added directly to the end of another
  // message.
  return count && variant?.getInitialInstances().getInstancesCount() === 0
    ? ` ${label} has ${count} child object(s) but no initial instance placed. This can be intentional if extension code draws the object or creates children at runtime. If it relies on placed child instances, add them with \`put_3d_instances\`/\`put_2d_instances\` on this same \`custom_object_variant\` scope.`
    : '';
}

/**
 * The notice only serves as the condition here, so both functions agree on when to speak. The hint
 * has its own wording, and the result is returned as it is when there is nothing to tell.
 */
export const addCustomObjectWithoutInstancesHint = (
  result: EditorFunctionResult,
  scope: ResolvedScope,
): EditorFunctionResult =>
  getCustomObjectWithoutInstancesNotice(scope)
    ? addHint(result, {
        code: 'custom-object-has-no-instance',
        message: `${scope.label} had child objects but no initial instance of them. This can be intentional if extension code draws the object or creates children at runtime. If it relies on placed child instances, check them with \`describe_instances\` on this \`custom_object_variant\` scope, place missing instances with \`put_3d_instances\`/\`put_2d_instances\`, then set its default size with \`change_custom_object({ fit_area_to_children })\`.`,
        objectNames: [],
      })
    : result;
