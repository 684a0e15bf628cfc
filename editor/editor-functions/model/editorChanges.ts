/** How the changes of tools reach the editor: as edits, like those of the user. */
import type { Project } from '@core/library';
import type { EventsFunctionsExtensionsState } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { type EditOptions, edit, subscribeToEdits } from '@editor/project/edits/edit';

/** For the functions of `project/` and `extensions/edits/`, which tools share with the editors. */
export const asTool = { origin: 'tool' } as const;

/** Open editors show the change at once, and it is a step of their undo history. */
export const editAsTool = <Result = void>(
  target: EditTarget,
  change?: () => Result,
  options?: Omit<EditOptions, 'origin'>,
): Result => edit(target, change, { ...options, ...asTool });

/** Extensions are declared again once for a batch of calls, unless a tool needs it sooner. */
export interface EditorChangesBatcher {
  /** Declares the extensions again that tools have edited so far. */
  ensureExtensionsUpToDate(): Promise<void>;
  /** Declares one extension again, at once. */
  reloadExtensionMetadata(extensionName: string): void;
  /** Ends the batch: reloads what is left, and stops listening. */
  flush(): Promise<void>;
}

export function createEditorChangesBatcher({
  project,
  eventsFunctionsExtensionsState: extensions,
}: {
  project: Project | null;
  eventsFunctionsExtensionsState: Pick<
    EventsFunctionsExtensionsState,
    'reloadProjectEventsFunctionsExtensions' | 'reloadProjectEventsFunctionsExtensionMetadata'
  >;
}): EditorChangesBatcher {
  const noChanges = () => ({ names: new Set<string>(), needsCodeRegeneration: false, deleted: false });
  let pending = noChanges();

  const unsubscribe = subscribeToEdits(({ target, origin }) => {
    if (origin !== 'tool' || target.kind !== 'extensions') return;
    if (target.place.project !== project || reloads.has(target)) return;
    for (const name of target.extensionNames) pending.names.add(name);
    pending.needsCodeRegeneration ||= !!target.needsCodeRegeneration;
    pending.deleted ||= !!target.deleted;
  });

  function reloadExtensionMetadata(name: string): void {
    if (project?.hasEventsFunctionsExtensionNamed(name))
      extensions.reloadProjectEventsFunctionsExtensionMetadata(
        project,
        project.getEventsFunctionsExtension(name),
      );
  }

  async function ensureExtensionsUpToDate(): Promise<void> {
    const { names, ...changes } = pending;
    pending = noChanges();
    // The user may have closed the project during the batch.
    if (names.size === 0 || !project?.isAlive) return;
    if (changes.needsCodeRegeneration || changes.deleted)
      extensions.reloadProjectEventsFunctionsExtensions(project);
    else for (const name of names) reloadExtensionMetadata(name);
    const target: EditTarget = {
      kind: 'extensions',
      place: { project },
      extensionNames: [...names],
      ...changes,
    };
    reloads.add(target);
    editAsTool(target);
  }

  return {
    ensureExtensionsUpToDate,
    reloadExtensionMetadata,
    flush() {
      unsubscribe();
      return ensureExtensionsUpToDate();
    },
  };
}

/** The edits that only announce a finished reload to editors and games. They must not cause another one. */
const reloads = new WeakSet<EditTarget>();
