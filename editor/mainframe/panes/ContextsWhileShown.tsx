/*
 * Passes three contexts on to an editor, with live values while it is shown and the last shown
 * ones while it is hidden. Keeping the same reference is what spares the hidden consumers a
 * render.
 */
import { PreviewsStateContext } from '@editor/workbench/usePreviews';
import { ProjectFileStateContext } from '@editor/workbench/useProjectFiles';
import { FixedWindowSizeContext } from '@ui/window/useWindowSize';
import { type Context, type ReactNode, useContext, useState } from 'react';

function useValueWhileShown<Value>(context: Context<Value>, isShown: boolean): Value {
  const latest = useContext(context);
  const [lastShown, setLastShown] = useState(latest);
  // Setting state while rendering makes React render again at once, and the comparison ends that
  // after one round. When shown again, the latest value is returned directly.
  if (isShown && lastShown !== latest) setLastShown(latest);
  return isShown ? latest : lastShown;
}

/** Freezes the contexts that change often, so that hidden editors don't render with each save, preview or resize. */
export function ContextsWhileShown({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  return (
    <ProjectFileStateContext value={useValueWhileShown(ProjectFileStateContext, isShown)}>
      <PreviewsStateContext value={useValueWhileShown(PreviewsStateContext, isShown)}>
        <FixedWindowSizeContext value={useValueWhileShown(FixedWindowSizeContext, isShown)}>
          {children}
        </FixedWindowSizeContext>
      </PreviewsStateContext>
    </ProjectFileStateContext>
  );
}
