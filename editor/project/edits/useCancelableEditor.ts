/** For dialogs that edit objects of the project in place, and put them back on Cancel. */

import type { Project, SerializerElement } from '@core/library';
import type { SerializableList, SerializableObject } from '@core/serialization/SerializableObject';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { uiPreferences } from '@ui/preferences';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { useContext, useInsertionEffect, useLayoutEffect, useMemo } from 'react';
import { followObjectList } from '../objects/objectEdits';
import { useCancelableFiles } from './cancelableFiles';
import { type EditTarget, getEditSubject } from './EditTarget';
import { type EditOptions, edit } from './edit';
import { type FormerItem, findFormerItem, serialize } from './formerItems';
import { type Draft, openDrafts } from './internal/drafts';
import { clearHistory } from './internal/openHistories';

type Serializable = (SerializableObject | SerializableList) & { ensurePersistentUuids?(): void };

interface CancelableEditorOptions {
  /** What the objects belong to. Cancel replaces their variables, behaviors and effects: panels must follow. */
  targets: readonly EditTarget[];
  useProjectToUnserialize?: Project | null;
  /** Called after the objects were restored. */
  onCancel(): void | Promise<void>;
  /** Gives variables their identifiers first, so that renames can be told from deletions on Apply. */
  ensurePersistentUuids?: boolean;
  /** What Apply makes follow the objects: until then, tools leave it alone. */
  getFollowers?(): readonly object[];
}

export interface CancelableEditor {
  /** For changes that the dialog makes itself. Those that go through `edit` are counted anyway. */
  notifyOfChange(): void;
  /** For changes to the objects that are quickly made again: Cancel takes them back without a question. */
  notifyOfMinorChange(): void;
  hasUnsavedChanges(): boolean;
  /** Asks if there is something to lose, restores the objects and calls `onCancel`. */
  onCancelChanges(): Promise<void>;
  /** The same, for callers that have already asked. */
  discardChanges(): Promise<void>;
  /** Makes the changes final, as an `edit` of the target. Can be called for several targets in turn. */
  applyChanges(target: EditTarget, change?: () => void, options?: EditOptions): void;
}

/** The present name stays: dialogs only rename on Apply, so another name than before was given elsewhere. */
function restoreContent(
  object: Serializable & { name?: string },
  project: Project | null,
  original: SerializerElement,
): void {
  const { name } = object;
  object.unserializeFrom(project, original);
  if (name !== undefined) object.name = name;
}

function followRestoredObjects({ kind, place }: EditTarget): void {
  if (kind !== 'objects' && kind !== 'objectGroups') return;
  if (place.project.isAlive && place.eventsBasedObject?.isAlive !== false) followObjectList(place);
}

/** The snapshots of one dialog. While it is open, edits of its objects are drafts. */
class EditingSession implements Draft {
  readonly subjects = new Set<object>();
  readonly snapshots = new Map<string, SerializerElement>();
  /** Taken before identifiers were handed out: Cancel leaves no trace. */
  private readonly originals = new Map<Serializable, { content: SerializerElement }>();
  private readonly editedTargets = new Map<object | undefined, EditTarget>();
  changesCount = 0;
  hasMinorChanges = false;
  /** Whether anything else was edited: scenes and variants may have followed the objects as they were in the dialog. */
  private isProjectEdited = false;
  /** Suspended dialogs are only hidden, and keep their changes. */
  isDialogGone = false;

  constructor(
    private readonly project: Project | undefined,
    private readonly objects: ReadonlyMap<string, Serializable>,
    private readonly ensurePersistentUuids: boolean,
    readonly getFollowers?: () => readonly object[],
  ) {}

  takeSnapshots(): void {
    const { objects, ensurePersistentUuids } = this;
    for (const [key, object] of objects) {
      if (!object.isAlive || this.snapshots.has(key)) continue;
      const original = serialize(object);
      this.originals.set(object, { content: original });
      if (ensurePersistentUuids) object.ensurePersistentUuids?.();
      this.snapshots.set(key, ensurePersistentUuids ? serialize(object) : original);
      this.subjects.add(object);
      if (object instanceof vn.vnObject) this.subjects.add(object.getVariables());
    }
    // Undo in the dialog ends at what Cancel restores.
    for (const subject of this.subjects) clearHistory(subject);
  }

  onEdit(target: EditTarget): void {
    this.changesCount++;
    const subject = getEditSubject(target);
    // Cancel takes back all edits, not only the last one.
    const isNewTypeUsed = [target, this.editedTargets.get(subject)].some(
      (each) => each && 'isNewTypeUsed' in each && each.isNewTypeUsed,
    );
    this.editedTargets.set(subject, { ...target, ...(isNewTypeUsed && { isNewTypeUsed }) });
  }

  onEditElsewhere(isByTool: boolean): void {
    this.isProjectEdited = true;
    if (!isByTool || this.changesCount > 0 || this.hasMinorChanges) return;
    this.snapshots.clear();
    this.takeSnapshots();
  }

  getFormerItems(): FormerItem[] {
    const { project, originals } = this;
    if (!project?.isAlive) return [];
    return [...originals].flatMap(([object, original]) => findFormerItem(project, object, original) ?? []);
  }

  restore(project: Project | null, targets: readonly EditTarget[]): void {
    for (const [object, { content }] of this.originals)
      if (object.isAlive) restoreContent(object, project, content);
    this.close();
    const shown = new Map(targets.map((target) => [getEditSubject(target), target]));
    for (const target of new Map([...shown, ...this.editedTargets]).values())
      edit(target, () => this.isProjectEdited && followRestoredObjects(target), { inProgress: true });
  }

  /** The steps made in the dialog can't be undone from outside of it. */
  close(): void {
    if (openDrafts.delete(this)) for (const subject of this.subjects) clearHistory(subject);
  }
}

/** Asks whether to lose the changes of a dialog, unless the user wants dialogs to close without a question. */
export function useCancelQuestion(): () => Promise<boolean> {
  const { showConfirmation } = useAlertDialogs();
  const backdropClickBehavior = usePreference(uiPreferences.backdropClickBehavior);
  return async () =>
    backdropClickBehavior === 'cancel' ||
    (await showConfirmation({
      title: msg('Cancel your changes?'),
      message: msg('All your changes will be lost. Are you sure you want to cancel?'),
      confirmButtonLabel: msg('Cancel'),
      dismissButtonLabel: msg('Continue editing'),
    }));
}

function useSession(session: EditingSession, options: CancelableEditorOptions): CancelableEditor {
  const confirmCancel = useCancelQuestion();
  const container = useContext(PortalContainerContext);
  const files = useCancelableFiles(() => void session.changesCount++);
  const restore = useStableCallback(() =>
    session.restore(options.useProjectToUnserialize ?? null, options.targets),
  );
  const discardChanges = useStableCallback(async () => {
    restore();
    await options.onCancel();
  });
  // Not while rendering: React may discard a render, and its identifiers would stay. Not in a layout effect: those of
  // the dialog's lists come first, and start their histories.
  useInsertionEffect(() => {
    session.takeSnapshots();
    // React calls this before the cleanup below.
    return () => {
      session.isDialogGone = true;
    };
  }, [session]);
  useLayoutEffect(() => {
    const popOut = container?.ownerDocument.defaultView;
    openDrafts.add(session);
    return () => {
      // The dialog went away with its window, or with what it was opened from: half-made changes must not stay in the
      // project.
      if (openDrafts.has(session)) {
        if (popOut?.closed) void discardChanges();
        else if (session.isDialogGone && (session.changesCount > 0 || session.hasMinorChanges)) restore();
      }
      openDrafts.delete(session);
    };
  }, [session, container, restore, discardChanges]);

  const operations = useMemo<Omit<CancelableEditor, 'onCancelChanges' | 'discardChanges'>>(
    () => ({
      notifyOfChange: () => void session.changesCount++,
      notifyOfMinorChange() {
        session.hasMinorChanges = true;
      },
      hasUnsavedChanges: () => session.changesCount > 0,
      applyChanges(target, change, editOptions) {
        files.keep();
        session.close();
        edit(target, change, editOptions);
      },
    }),
    [session, files],
  );

  async function onCancelChanges() {
    if (session.changesCount === 0 || (await confirmCancel())) await discardChanges();
  }
  return { ...operations, onCancelChanges, discardChanges };
}

export function useSerializableObjectCancelableEditor({
  serializableObject,
  ensurePersistentUuids = false,
  ...options
}: CancelableEditorOptions & { serializableObject: Serializable }) {
  const project = options.targets[0]?.place.project;
  const session = useMemo(
    () => new EditingSession(project, new Map([['', serializableObject]]), ensurePersistentUuids),
    [project, serializableObject, ensurePersistentUuids],
  );
  return {
    ...useSession(session, options),
    getOriginalContentSerializedElement(): SerializerElement {
      const snapshot = session.snapshots.get('');
      if (!snapshot) throw new Error('serializedElementRef should always be non null.');
      return snapshot;
    },
  };
}

/** The snapshots are taken once, of the objects that the dialog starts with. */
export function useSerializableObjectsCancelableEditor({
  serializableObjects,
  ensurePersistentUuids = false,
  ...options
}: CancelableEditorOptions & { serializableObjects: ReadonlyMap<string, Serializable> }) {
  const session = useLazyValue(
    () =>
      new EditingSession(
        options.targets[0]?.place.project,
        serializableObjects,
        ensurePersistentUuids,
        options.getFollowers,
      ),
  );
  return {
    ...useSession(session, options),
    getOriginalContentSerializedElements: (): ReadonlyMap<string, SerializerElement> => session.snapshots,
  };
}
