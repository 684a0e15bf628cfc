import type { PreviewDebuggerServer } from '@editor/preview/PreviewDebuggerServer';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { createContext } from 'react';
import { useWorkbench } from './Workbench';

/** Where scenes are edited: on a canvas, or in the running game. */
export type GameEditorMode = 'instances-editor' | 'embedded-game';

/** What the next preview starts with. */
export interface PreviewedLayout {
  layoutName: string | null;
  externalLayoutName: string | null;
  eventsBasedObjectType?: string | null;
  eventsBasedObjectVariantName?: string | null;
}

/** For the preview button that some editors and dialogs have. */
export interface HotReloadPreviewButtonProps {
  hasPreviewsRunning: boolean;
  /** Starts a preview if none is running. */
  launchHotReloadPreview(): void;
  launchProjectWithLoadingScreenPreview(): void;
}

/** Controls previews and the in-game editor. */
export interface Previews {
  setGameEditorMode(mode: GameEditorMode): void;
  setPreviewedLayout(layout: PreviewedLayout): void;
  onRestartInGameEditor(reason: string): void;
  triggerHotReloadInGameEditorIfNeeded(): void;

  onExternalLayoutAssociationChanged(): void;
  onEventBasedObjectTypeChanged(): void;
}

export interface PreviewsState {
  gameEditorMode: GameEditorMode;
  previewDebuggerServer: PreviewDebuggerServer | null;
  hotReloadPreviewButtonProps: HotReloadPreviewButtonProps;
  showRestartInGameEditorAfterErrorButton: boolean;
}

export const PreviewsStateContext = createContext<PreviewsState | null>(null);

export const usePreviews = (): Previews => useWorkbench().previews;

export const usePreviewsState = (): PreviewsState => useRequiredContext(PreviewsStateContext);
