/*
 * Renders the open scene dialogs from the `dialogs` map of the editor state, which goes from
 * dialog name to the options it was opened with. Each name is looked up in a table of components,
 * all but one of which are loaded on demand. Dialogs don't close themselves: they call the
 * `onClose` given here, which asks the editor to close that name.
 */
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { type ComponentType, Suspense } from 'react';
import type { SceneEditorDialogs } from '../model/SceneEditorState';
import { useSceneEditor, useSceneEditorState } from '../model/useSceneEditor';
import { InstanceVariablesDialog } from './InstanceVariablesDialog';

/**
 * Derived from the editor state, so a dialog declared there must also get a component in the table
 * below to compile.
 */
type DialogName = keyof SceneEditorDialogs;

/** What it was opened with. It reads the rest with `useSceneEditor`. */
export type SceneDialogProps<Name extends DialogName> = SceneEditorDialogs[Name] & { onClose(): void };

/**
 * The mapped type pairs each name with a component that takes exactly the options of that name.
 * The dynamic imports pick a named export, since `loadLater` is given the component and not the
 * module.
 */
const dialogComponents: { [Name in DialogName]: ComponentType<SceneDialogProps<Name>> } = {
  newObject: loadLater(async () => (await import('./SceneNewObjectDialog')).SceneNewObjectDialog),
  assetSwapping: loadLater(async () => (await import('./SceneAssetSwappingDialog')).SceneAssetSwappingDialog),
  objectEditor: loadLater(async () => (await import('./SceneObjectDialog')).SceneObjectDialog),

  groupEditor: loadLater(async () => (await import('./SceneGroupDialog')).SceneGroupDialog),

  instanceVariables: InstanceVariablesDialog,
  exportAssets: loadLater(async () => (await import('./assetPackDialogs')).SceneExportAssetsDialog),
  importAssets: loadLater(async () => (await import('./assetPackDialogs')).SceneImportAssetsDialog),
  setupGrid: loadLater(async () => (await import('./SetupGridDialog')).SetupGridDialog),
  layerEditor: loadLater(async () => (await import('./layers/LayerEditorDialog')).LayerEditorDialog),
  layerRemove: loadLater(async () => (await import('./layers/LayerRemoveDialog')).LayerRemoveDialog),
  variantArea: loadLater(
    async () => (await import('./EventsBasedObjectVariantAreaDialog')).EventsBasedObjectVariantAreaDialog,
  ),
  extractAsExternalLayout: loadLater(
    async () => (await import('./ExtractAsExternalLayoutDialog')).ExtractAsExternalLayoutDialog,
  ),
  extractAsCustomObject: loadLater(
    async () => (await import('./ExtractAsCustomObjectDialog')).ExtractAsCustomObjectDialog,
  ),
};

/**
 * Each dialog has its own error boundary, so one that throws doesn't take the other open ones with
 * it and can still be closed. The `Suspense` has no fallback: nothing shows while the code of the
 * dialog loads.
 */
function OpenDialog({ name, options }: { name: DialogName; options: object }) {
  const editor = useSceneEditor();
  // `openDialog` has checked that the options are those of this name.
  const Component = dialogComponents[name] as ComponentType<{ onClose(): void }>;
  // Passed after the spread options below, so it wins over an `onClose` found among them.
  const onClose = () => editor.closeDialog(name);
  return (
    <ErrorBoundary
      componentTitle={t('Scene editor')}
      scope={`scene-editor-${name}`}
      onClose={onClose}
      showOnTop
    >
      <Suspense>
        <Component {...options} onClose={onClose} />
      </Suspense>
    </ErrorBoundary>
  );
}

/** Shows the dialogs that `editor.openDialog` has opened. */
export function SceneEditorDialogsHost() {
  const dialogs = useSceneEditorState((state) => state.dialogs);
  // With the name as key, there is at most one dialog per name, and new options for an open one
  // update it without remounting.
  return Object.entries(dialogs).map(([name, options]) => (
    <OpenDialog key={name} name={name as DialogName} options={options} />
  ));
}
