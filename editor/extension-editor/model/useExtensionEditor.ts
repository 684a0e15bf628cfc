import type { ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { useStoreValue } from '@foundation/Store';
import { createContext } from 'react';
import type { ExtensionEditor, ExtensionEditorState } from './ExtensionEditor';

export const ExtensionEditorContext = createContext<ExtensionEditor | null>(null);

/** The editor around a pane or a dialog. Using it causes no render. */
export const useExtensionEditor = (): ExtensionEditor => useRequiredContext(ExtensionEditorContext);

/** Renders again when the selected value changes, so it must not be a new object each time. */
export const useExtensionEditorState = <Value>(select: (state: ExtensionEditorState) => Value): Value =>
  useStoreValue(useExtensionEditor().store, select);

export const useSelection = (): ExtensionScope => useExtensionEditorState((state) => state.selection);

export const useSelectionAccessor = () =>
  useExtensionEditorState((state) => state.projectScopedContainersAccessor);
