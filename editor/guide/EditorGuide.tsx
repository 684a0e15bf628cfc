/*
 * Shows either the expanded guide or, once hidden, a small button placed in an element that the
 * caller supplies. The expanded guide takes its steps from the progress of the walkthrough or from
 * a fixed list, and keeps the index of the current one. A timer and a few window events look up
 * where that step's target is on the page. The position found goes into state and places the
 * callout, while the capsule moves between steps and hides the guide. Hiding is remembered in
 * local storage.
 */
import type { Project } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { fillField } from '@ui/pointing/fillField';
import type { HaloRect } from '@ui/pointing/Halo';
import { LeaveFocusAlone } from '@ui/pointing/LeaveFocusAlone';
import { useEffect, useMemo, useState } from 'react';
import { createPortal } from 'react-dom';
import {
  findSearchInput,
  guidedDialogs,
  isOtherDialogOpenForGuide,
  noDialog,
  readGuideDialogState,
} from './internal/dialogState';
import { getFixedHighlights } from './internal/fixedHighlights';
import { GuideCallout } from './internal/GuideCallout';
import { GuideCapsule, GuidePill } from './internal/GuideCapsule';
import type { GuideActionId } from './internal/GuideStep';
import { resolveGuideTarget } from './internal/targets';
import { getWalkthroughSteps } from './internal/walkthrough';
import { computeWalkthroughProgress } from './internal/walkthroughProgress';

export interface EditorGuideProps {
  project: Project;
  projectManagerOpen: boolean;
  isEventsTabActive: boolean;
  /** Where the button is that brings back the hidden guide. */
  pillPlace: HTMLElement | null;
  onCloseProjectManager(): void;
  onAction(id: GuideActionId): void;
}

const dismissedKey = 'kelvaro_editor_guide_v1_dismissed';
const refreshMs = 220;

/**
 * Reading can throw where the browser blocks storage. The guide then counts as not dismissed.
 */
function isEditorGuideDismissed(): boolean {
  try {
    return localStorage.getItem(dismissedKey) === '1';
  } catch {
    return false;
  }
}

function setEditorGuideDismissed(isDismissed: boolean): void {
  try {
    if (isDismissed) localStorage.setItem(dismissedKey, '1');
    else localStorage.removeItem(dismissedKey);
  } catch {
    // It shows again at the next start.
  }
}

const hasWalkthrough = (project: Project) => project.getTemplateSlug() === 'blank-2d';

/** Points at one part of the editor at a time. For the blank 2D template, it walks through making a game. */
export function EditorGuide({ pillPlace, ...props }: EditorGuideProps) {
  // Decided once, on mounting: a walkthrough project starts expanded even if the guide was
  // dismissed earlier.
  const [expanded, setExpanded] = useState(() => hasWalkthrough(props.project) || !isEditorGuideDismissed());
  const expand = (isExpanded: boolean) => () => {
    setEditorGuideDismissed(!isExpanded);
    setExpanded(isExpanded);
  };
  return (
    <LeaveFocusAlone>
      {expanded ? (
        <ExpandedGuide {...props} onHide={expand(false)} />
      ) : (
        pillPlace && createPortal(<GuidePill onClick={expand(true)} />, pillPlace)
      )}
    </LeaveFocusAlone>
  );
}

/** Keeps the old value unless the new one differs: the guide looks five times a second. */
const ifChanged =
  <Value,>(value: Value) =>
  (old: Value) =>
    JSON.stringify(old) === JSON.stringify(value) ? old : value;

/**
 * Mounted only while expanded, so hiding it stops the tracking and forgets the step. When it comes
 * back, it starts at step 0 and jumps to the stage that the project has reached.
 */
function ExpandedGuide({ onHide, ...props }: Omit<EditorGuideProps, 'pillPlace'> & { onHide(): void }) {
  const { project, projectManagerOpen } = props;
  const isWalkthrough = hasWalkthrough(project);
  const revision = useEditRevision(({ isDraft }) => isWalkthrough && !isDraft);
  // The revision isn't read inside. It is a dependency so that progress is computed again after an
  // edit, even if the project is still the same object.
  const progress = useMemo(
    () => (isWalkthrough ? computeWalkthroughProgress(project) : null),
    [project, isWalkthrough, revision],
  );
  const [dialogState, setDialogState] = useState(noDialog);
  const [targetRect, setTargetRect] = useState<HaloRect | null>(null);

  // The walkthrough moves on by itself, but only past the highest stage so far.
  const [stepIndex, setStepIndex] = useState(0);
  const [highestStage, setHighestStage] = useState(0);
  // Setting state while rendering makes React render again at once, and raising the highest stage
  // ends the loop. With a highest stage of 3, a user who goes back to step 1 stays there until
  // stage 4 is reached.
  if (progress && progress.activeStageIndex > highestStage) {
    setHighestStage(progress.activeStageIndex);
    setStepIndex(progress.activeStageIndex);
  }
  const steps = progress
    ? getWalkthroughSteps(progress, dialogState, props.isEventsTabActive)
    : getFixedHighlights(props);
  const step = steps[stepIndex]!;

  // While some other dialog is open the target is null, which removes the callout but leaves the
  // capsule.
  const trackGuideTarget = useStableCallback(() => {
    const dialog = readGuideDialogState();
    const within = dialog.uiPhase === 'none' ? undefined : guidedDialogs;
    setDialogState(ifChanged(dialog));
    setTargetRect(
      ifChanged(isOtherDialogOpenForGuide() ? null : resolveGuideTarget(step.targetQueries, within)),
    );
  });
  // Compared as text, because the steps are computed on each render and equal queries may come in
  // a new array. The timer restarts only when the queries really differ.
  const queries = JSON.stringify(step.targetQueries);
  useEffect(() => {
    let soon: ReturnType<typeof setTimeout> | undefined;
    // Not before the frame that shows what the user did: reading positions then would hold it up.
    const trackSoon = () => {
      // Events in quick succession lead to one look, 50 ms after the last of them.
      clearTimeout(soon);
      soon = setTimeout(trackGuideTarget, 50);
    };
    // Looks at once, or the callout would point at the former step's target until the first tick.
    trackGuideTarget();
    const timer = setInterval(trackGuideTarget, refreshMs);
    const listening = new AbortController();
    for (const type of ['resize', 'mouseup', 'keyup'])
      window.addEventListener(type, trackSoon, { signal: listening.signal });
    return () => {
      clearInterval(timer);
      clearTimeout(soon);
      listening.abort();
    };
  }, [queries]);

  const closeProjectManager = useStableCallback(props.onCloseProjectManager);
  useEffect(() => {
    if (isWalkthrough) closeProjectManager();
  }, [isWalkthrough]);

  function goTo(index: number): void {
    // The project manager covers a step's surroundings unless the step is about it, so it closes
    // on the way to the others.
    if (projectManagerOpen && steps[index]?.id !== 'project-manager') closeProjectManager();
    setStepIndex(index);
  }
  function fillSearch(text: string): void {
    // The dialog may have closed since the last look; without an input nothing happens.
    const input = findSearchInput(dialogState.uiPhase);
    if (input) fillField(input, text);
  }

  return (
    <>
      {targetRect && (
        <GuideCallout step={step} target={targetRect} onAction={props.onAction} onFillSearch={fillSearch} />
      )}
      <GuideCapsule steps={steps} index={stepIndex} onGoTo={goTo} onHide={onHide} />
    </>
  );
}
