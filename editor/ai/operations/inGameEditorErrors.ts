/*
 * Attaches new extension errors to the last function call output, as an extra field in its JSON.
 * Choosing errors and marking them as given are separate steps, so errors whose outputs never
 * arrive are offered again. The ids already given are shared by all callers of this module.
 */
import type { Project } from '@core/library';
import {
  formatExtensionErrorLocation,
  getCallChainFromStack,
  type InGameEditorExtensionError,
  isExtensionErrorFromStore,
} from '@editor/preview/extensionErrors';
import type { AiFunctionCallOutput } from '@editor/services/generation';
import { parseJsonObject } from '../model/aiRequest';

const mostErrors = 3;
const note =
  'The code of extensions threw these errors while the scene editor displayed the scene (it kept working). Fix them if they come from your changes, otherwise tell the user. A store extension is read-only.';

/** The errors that the AI knows of, by their ids. */
const givenErrors = new Set<number>();

/**
 * Adds to the last output which errors extensions have thrown since the AI was told. Call `markAsGiven` once the outputs have
 * arrived.
 */
export function addInGameEditorErrors(
  outputs: AiFunctionCallOutput[],
  project: Project | null,
  errors: readonly InGameEditorExtensionError[],
): { outputs: AiFunctionCallOutput[]; markAsGiven(): void } {
  const newErrors = errors.filter(({ id }) => !givenErrors.has(id));
  // The rest is only counted and stays unmarked. Of five new errors, three are shown with a
  // `notShownCount` of 2, and those two come first next time.
  const shown = newErrors.slice(0, mostErrors);
  const last = outputs.at(-1);
  const result = last && parseJsonObject(last.output);
  // With no outputs, or a last one that doesn't parse to an object, there is nowhere to put the
  // errors. They remain new for a later call.
  if (!result || shown.length === 0) return { outputs, markAsGiven() {} };
  const inGameEditorErrors = {
    note,
    errors: shown.map((error) => ({
      extensionName: error.extensionName,
      ...(isExtensionErrorFromStore(project, error) && { isStoreExtension: true }),
      where: formatExtensionErrorLocation(error),
      message: error.message,
      timesThrown: error.count,
      callChain: getCallChainFromStack(error.stack),
    })),
    ...(newErrors.length > shown.length && { notShownCount: newErrors.length - shown.length }),
  };
  // `with` copies the array, so the caller's outputs stay as they were.
  return {
    outputs: outputs.with(-1, { ...last, output: JSON.stringify({ ...result, inGameEditorErrors }) }),
    // Marks just the errors shown here. Afterwards an id is skipped even if its error is thrown
    // again.
    markAsGiven() {
      for (const { id } of shown) givenErrors.add(id);
    },
  };
}
