/*
 * Holds what the tab of one extension shares: the extension, the selection with its accessor, and
 * the open dialog. The selection and the dialog live in a store, so components can follow them,
 * while the project, extension and workbench stay the same for the editor's lifetime. Creating the
 * editor selects the extension itself and prepares a reloader, which does not follow edits until
 * `followEdits` is called.
 */
import type { EventsFunctionsExtension, Project } from '@core/library';
import type { ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import type { NewFunctionChoice } from '@editor/extensions/edits/functionEdits';
import type { VariableEditorRequest } from '@editor/instructions/parameters/ParameterFieldProps';
import { ExtensionScopeContainers } from '@editor/project/scope/ExtensionScopeContainers';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { Workbench } from '@editor/workbench/Workbench';
import { Store } from '@foundation/Store';
import { createRef } from 'react';
import { ExtensionReloader } from './ExtensionReloader';

/**
 * The variants with `onChoose` bring their own continuation: whoever opens the dialog decides what
 * happens with the answer.
 */
export type ExtensionEditorDialog =
  | { name: 'options' }
  | { name: 'variables'; isGlobalTabInitiallyOpen: boolean }
  | { name: 'properties'; request: VariableEditorRequest }
  | { name: 'newFunction'; owner: ExtensionScope; onChoose(choice: NewFunctionChoice): void }
  | { name: 'newObject'; onChoose(choice: { isRenderedIn3D: boolean }): void }
  | { name: 'move'; kind: 'function' | 'behavior' | 'object'; onChoose(extensionName: string): void };

export interface ExtensionEditorState {
  /** The selected function, behavior or object. A method is selected with its owner. */
  selection: ExtensionScope;
  /** For the selection. */
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /**
   * One at a time: opening another dialog replaces this one, along with its `onChoose`.
   */
  dialog: ExtensionEditorDialog | null;
}

/**
 * The state of one extension's tab, which its panes and dialogs share (see `useExtensionEditor`). The selection changes
 * through `selection.ts`, the extension through `@editor/extensions/edits/`.
 */
export class ExtensionEditor {
  /** The extension itself, with nothing in it selected. */
  readonly scope: ExtensionScope;
  /** Lent to the accessors. */
  readonly containers = new ExtensionScopeContainers();
  readonly store: Store<ExtensionEditorState>;
  readonly reloader: ExtensionReloader;
  readonly area = createRef<HTMLDivElement>();

  constructor(
    readonly project: Project,
    readonly extension: EventsFunctionsExtension,
    readonly workbench: Workbench,
  ) {
    this.scope = { project, eventsFunctionsExtension: extension };
    this.reloader = new ExtensionReloader(this.scope, workbench.extensions);
    // `containers` is a field with an initializer, so it already exists when the constructor's
    // body asks it for the first accessor.
    this.store = new Store<ExtensionEditorState>({
      selection: this.scope,
      projectScopedContainersAccessor: this.containers.makeAccessor(this.scope),
      dialog: null,
    });
  }

  /**
   * Reads the store on each access, so a value kept across a change of selection is out of date.
   */
  get selection(): ExtensionScope {
    return this.store.getState().selection;
  }

  openDialog = (dialog: ExtensionEditorDialog): void => this.store.update({ dialog });
  closeDialog = (): void => this.store.update({ dialog: null });

  openSelectedObjectEditor = (): void => {
    // Does nothing when the selection is the extension itself, a free function or a behavior.
    const object = this.selection.eventsBasedObject;
    if (object) this.workbench.navigation.onOpenCustomObjectEditor(this.extension, object, '');
  };
}
