/*
 * Sets up the long-lived object that the rest of the main frame works with: a store for the state
 * and a getter for the services. The services are collected anew from props and contexts at each
 * render and kept in a ref, while the frame itself stays the same. Once it is mounted, four
 * followers are attached to the frame. Moving and fetching resources are offered as services too,
 * but their progress dialogs have to be rendered by the caller.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { UnsavedChangesContext } from '@editor/project/UnsavedChangesContext';
import { withOpenBoughtFiles } from '@editor/resources/withOpenBoughtFiles';
import { useResourcesImport } from '@editor/storage/useResourcesImport';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { PreferencesContext } from '@foundation/preferences/usePreference';
import { Store } from '@foundation/Store';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { type ReactNode, useContext, useLayoutEffect } from 'react';
import type { MainFrameProps } from '../MainFrameProps';
import { askInActiveWindow } from '../navigation/popOuts';
import { followProjectItems } from '../projectItems/followProjectItems';
import { followProjectSettings } from '../settingsFile/followProjectSettings';
import type { Frame, FrameServices } from '../state/Frame';
import { makeInitialState } from '../state/MainFrameState';
import { followProjectEdits, followResourceFiles } from './followProjectEdits';

/** Creates the frame of a window, which always sees the latest props and contexts. */
export function useFrame(variant: MainFrameProps): { frame: Frame; renderResourcesDialogs: () => ReactNode } {
  // The type of the options is derived from the service's own signature, so the two can't drift
  // apart.
  const moving = useResourcesImport<Parameters<FrameServices['ensureResourcesAreMoved']>[0]>({
    onDoProcess: (options, onProgress) =>
      withOpenBoughtFiles(options, () =>
        variant.resourceMover.moveAllProjectResources({ ...options, onProgress }),
      ),
  });
  // Can be cancelled, unlike moving, so its signal must be handed on to the fetcher: without it,
  // cancelling wouldn't reach the running downloads.
  const fetching = useResourcesImport<Parameters<FrameServices['ensureResourcesAreFetched']>[0]>({
    onDoProcess: (options, onProgress, signal) =>
      withOpenBoughtFiles(options, () =>
        variant.resourceFetcher.fetchAllProjectResources({ ...options, onProgress, signal }),
      ),
    canBeCancelled: true,
  });
  // The hooks in this object run at each render, so none of them may become conditional.
  const services = useLatestRef<FrameServices>({
    variant,
    preferences: useContext(PreferencesContext),
    unsavedChanges: useContext(UnsavedChangesContext),
    authenticatedUser: useContext(AuthenticatedUserContext),
    extensions: useContext(EventsFunctionsExtensionsContext),
    dialogs: askInActiveWindow(useAlertDialogs()),
    ensureResourcesAreMoved: moving.ensureProcessIsDone,
    ensureResourcesAreFetched: fetching.ensureProcessIsDone,
  });
  // Made once, because the effects below depend on its identity: a new frame would come with an
  // empty store and attach all followers again.
  const frame = useLazyValue(() => ({
    store: new Store(makeInitialState()),
    // Has to stay a function. Storing `services.current` itself would tie the frame to the props
    // and contexts of its first render.
    getServices: () => services.current,
  }));
  // The followers start in the order written here, before the browser paints. What each of them
  // returns goes to React as the cleanup for unmounting.
  useLayoutEffect(() => followProjectEdits(frame), [frame]);
  useLayoutEffect(() => followResourceFiles(frame), [frame]);
  useLayoutEffect(() => followProjectItems(frame), [frame]);
  useLayoutEffect(() => followProjectSettings(frame), [frame]);
  // The caller must include this in its output, otherwise moving and fetching run without their
  // dialogs.
  const renderResourcesDialogs = () => (
    <>
      {moving.renderProcessDialog()}
      {fetching.renderProcessDialog()}
    </>
  );
  return { frame, renderResourcesDialogs };
}
