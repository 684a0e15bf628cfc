/*
 * Runs a SceneCanvas on a borrowed DrawingSurface for as long as the editor is visible and
 * healthy. One effect owns that lifetime: it borrows the surface, builds the canvas, publishes it
 * as `editor.canvas` and undoes all of it in its cleanup. An error from borrowing, building or
 * drawing goes to the `failure` state, which ends the effect's work and swaps the whole tree for
 * an error message. The cursor position goes around React, straight into the status bar's DOM
 * node, so a pointer move renders no component.
 */
import { newUuid } from '@core/tables/uuid';
import { ResourceProblems } from '@editor/rendering/ResourceProblems';
import { t } from '@foundation/i18n';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { styled } from '@mui/material/styles';
import { ErrorBoundaryFallback } from '@ui/errors/ErrorBoundaryFallback';
import { useScreenType } from '@ui/window/useScreenType';
import { useEffect, useRef, useState } from 'react';
import type { ScenePoint } from '../geometry/ViewPosition';
import { useSceneEditor } from '../model/useSceneEditor';
import { scenePreferences } from '../preferences';
import { CanvasScrollbars } from './internal/CanvasScrollbars';
import { DrawingSurface } from './internal/rendering/DrawingSurface';
import { SceneCanvas } from './internal/SceneCanvas';
import { useObjectsDrop } from './internal/useObjectsDrop';

const Area = styled('div')({
  position: 'absolute',
  inset: 0,
  overflow: 'hidden',
  outline: 'none',
  touchAction: 'none',
  userSelect: 'none',
  // Shows behind custom objects, which have no background.
  background: 'repeating-conic-gradient(#3b3b3b 0 25%, #444 0 50%) 0 0 / 20px 20px',
  '& > canvas': { position: 'absolute', inset: 0, width: '100%', height: '100%', pointerEvents: 'none' },
});

const StatusBar = styled('div')({
  position: 'absolute',
  right: 15,
  bottom: 15,
  padding: '2px 8px',
  borderRadius: 5,
  color: '#ddd',
  backgroundColor: 'rgba(0, 0, 0, 0.6)',
  fontSize: 12,
  fontWeight: 600,
  fontVariantNumeric: 'tabular-nums',
  whiteSpace: 'pre',
  pointerEvents: 'none',
  '&:empty': { display: 'none' },
});

function showCursorPosition(statusBar: HTMLElement | null, point: ScenePoint | null): void {
  // A point at 12.4, 7.6 reads "X 12   Y 8"; `whiteSpace: 'pre'` keeps the run of spaces. Null
  // gives an empty text, and the `:empty` rule then hides the bar.
  const text = point ? `X ${Math.round(point.x)}   Y ${Math.round(point.y)}` : '';
  // Moves within the same rounded unit leave the DOM alone.
  if (statusBar && statusBar.textContent !== text) statusBar.textContent = text;
}

interface InstancesEditorProps {
  /** The tab is hidden: the canvas gives up its renderers and its surface. */
  pauseRendering: boolean;
  withScrollbars?: boolean;
}

/** The canvas of the scene editor around it. It fills its positioned parent. */
export function InstancesEditor({ pauseRendering, withScrollbars }: InstancesEditorProps) {
  const editor = useSceneEditor();
  const { target } = editor;
  const preferences = usePreferences();
  const showBasicProfilingCounters = usePreference(scenePreferences.showBasicProfilingCounters);
  const isTouchScreen = useScreenType() === 'touch';
  const area = useRef<HTMLDivElement>(null);
  const statusBar = useRef<HTMLDivElement>(null);
  const connectDropTarget = useObjectsDrop(area);
  // Nothing here sets it back to null: once it has failed, this component shows the error until it
  // is mounted anew.
  const [failure, setFailure] = useState<{ error: Error; uniqueErrorId: string } | null>(null);

  // A change of any dependency runs the cleanup first, so a new canvas never shares the area with
  // the former one.
  useEffect(() => {
    const element = area.current;
    if (!element || pauseRendering || failure) return;
    // Whatever was thrown becomes an Error, as the fallback needs one, and each failure gets an id
    // of its own.
    const onError = (error: unknown) =>
      setFailure({
        error: error instanceof Error ? error : new Error(String(error)),
        uniqueErrorId: newUuid(),
      });
    // Borrowing is asynchronous, so the cleanup may run before there is a canvas. It then finds
    // the empty `stop`, and this flag tells the late surface that nobody waits for it.
    let isWanted = true;
    let stop = () => {};
    DrawingSurface.borrow()
      .then((surface) => {
        if (!isWanted) return surface.giveBack();
        const canvas = new SceneCanvas(editor, element, surface, {
          // Read only now: by default, it is whether the page can draw with WebGL 2, which the surface has shown.
          showObjectInstancesIn3D: preferences.get(scenePreferences.use3DEditor),
          showBasicProfilingCounters,
          onCursorMoved: (point) => showCursorPosition(statusBar.current, point),
          onError,
        });
        editor.canvas = canvas;
        // The order matters: the editor lets go of the canvas before it is deleted, and the
        // surface goes back last, when no canvas uses it any more.
        stop = () => {
          editor.canvas = null;
          canvas.delete();
          surface.giveBack();
        };
      })
      .catch(onError);
    return () => {
      isWanted = false;
      stop();
    };
  }, [editor, pauseRendering, failure, preferences, showBasicProfilingCounters]);

  // This return stays below the hooks, which must run in the same order on every render.
  if (failure)
    return (
      <ErrorBoundaryFallback
        {...failure}
        componentTitle={t('Instances editor rendering')}
        componentStack="[InstancesEditor rendering]"
      />
    );
  return connectDropTarget(
    <div style={{ position: 'absolute', inset: 0, overflow: 'hidden' }}>
      <Area
        id="instances-editor-canvas"
        ref={area}
        tabIndex={0}
        role="application"
        aria-label={t('Instances editor')}
      />
      <ResourceProblems
        project={target.project}
        objects={target.objectsContainer}
        globalObjects={target.globalObjectsContainer}
      />
      <StatusBar ref={statusBar} />
      {withScrollbars && !isTouchScreen && <CanvasScrollbars view={editor.view} area={area} />}
    </div>,
  );
}
