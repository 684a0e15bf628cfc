/** What all tools for extensions share: their scopes, how things are named, and how changes are reported. */
import type { Project } from '@core/library';
import type { ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import { generateUniqueName } from '@foundation/generateUniqueName';
import * as z from 'zod';
import type { EditorFunctionContext, EditorFunctionResult } from '../model/EditorFunction';
import { editAsTool } from '../model/editorChanges';
import { quoteNames, refuse } from '../model/results';
import type { EditorFunctionScope } from '../model/scopeArguments';
import { type ResolvedScope, resolveWritableScope } from '../scopes/resolveScope';

export type ResolvedExtensionScope = ResolvedScope & ExtensionScope;

/**
 * The cast relies on the parameter type, which admits only the three kinds of scope that belong to
 * an extension.
 */
export const resolveWritableExtensionScope = (
  project: Project,
  scope: EditorFunctionScope<'extension' | 'custom_behavior' | 'custom_object'>,
) => resolveWritableScope(project, scope) as ResolvedExtensionScope;

/**
 * Limits the length only. Turning the text into a valid name is left to `getUniqueSafeName` and
 * `getRequestedNewName`.
 */
export const nameArgument = z.string().max(200);
export const optionalText = z.string().optional();

export const listNames = (items: readonly { name: string }[]): string =>
  quoteNames(items.map(({ name }) => name));

/**
 * The name is made safe before it is made unique, so `isTaken` is asked about names in their safe
 * form.
 */
export const getUniqueSafeName = (name: string, isTaken: (name: string) => boolean): string =>
  generateUniqueName(vn.Project.getSafeName(name), isTaken);

/**
 * Empty when the request was met exactly, which `addNote` and `joinSentences` both skip.
 */
export const getRenameNotice = (requested: string, final: string): string =>
  requested === final
    ? ''
    : `Requested name "${requested}" was already taken or not a valid name; use "${final}" from now on.`;

/** The safe form of `new_name`, or null if it asks for no change. */
export function getRequestedNewName(newName: string | undefined, currentName: string): string | null {
  // A missing or blank name counts as no request and falls back to the current one.
  const requested = newName?.trim();
  const safeName = requested && requested !== currentName ? vn.Project.getSafeName(requested) : currentName;
  // Compared a second time, since a different request can still have the current name as its safe
  // form. Whether another item already has the name isn't checked here.
  return safeName === currentName ? null : safeName;
}

/**
 * Falsy entries are dropped, so a caller can pass `condition && sentence` directly.
 */
export const joinSentences = (...sentences: (string | false | null | undefined)[]): string =>
  sentences.filter(Boolean).join(' ');

/** What a call has done so far. */
export class Report {
  readonly sentences: string[] = [];
  hasChanged = false;
  needsCodeRegeneration = false;

  /**
   * Both flags only ever go from false to true. After one change that needs regeneration, a later
   * one passed with `false` doesn't clear it.
   */
  addChange(sentence: string, needsCodeRegeneration = true): void {
    this.sentences.push(sentence);
    this.hasChanged = true;
    this.needsCodeRegeneration ||= needsCodeRegeneration;
  }
  /**
   * Adds text without marking a change. Empty notes are ignored, so no stray space gets into the
   * joined message.
   */
  addNote(sentence: string): void {
    if (sentence) this.sentences.push(sentence);
  }
  toString(): string {
    return this.sentences.join(' ');
  }
}

/**
 * Counts as a success, because the project is already as the call wanted it.
 */
export const nothingChanged = (message: string): EditorFunctionResult => ({
  success: true,
  message,
  nothingChanged: true,
  meta: { didModifyProject: false },
});

/** Ends a change. The extension is declared again at once, since the next call's refactorings read declarations. */
export function finishExtensionChange(
  context: Pick<EditorFunctionContext, 'reloadExtensionMetadata'>,
  place: ExtensionScope,
  needsCodeRegeneration = true,
): void {
  const name = place.eventsFunctionsExtension.getName();
  context.reloadExtensionMetadata(name);
  editAsTool({ kind: 'extensions', place, extensionNames: [name], needsCodeRegeneration });
}

/** A mistyped type would only fail in the game. */
export function checkBehaviorTypeExists(project: Project, type: string): void {
  // A custom behavior can be in the project without being declared, so the type is refused only if
  // both lookups fail.
  const metadata = vn.MetadataProvider.getBehaviorMetadata(project.getCurrentPlatform(), type);
  if (vn.MetadataProvider.isBadBehaviorMetadata(metadata) && !project.hasEventsBasedBehavior(type))
    refuse(`Behavior type "${type}" does not exist. Find its type with \`search_docs\`, or create it first.`);
}

export function checkObjectTypeExists(project: Project, type: string): void {
  const metadata = vn.MetadataProvider.getObjectMetadata(project.getCurrentPlatform(), type);
  // The empty type stands for any object and passes without a lookup.
  if (type && vn.MetadataProvider.isBadObjectMetadata(metadata) && !project.hasEventsBasedObject(type))
    refuse(`Object type "${type}" does not exist. Pass a type such as "Sprite", or "" for any object.`);
}
