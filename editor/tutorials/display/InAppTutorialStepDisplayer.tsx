/*
 * Turns the state of the player into what the user sees, and hands clicks back to the player. If
 * the user has left the expected editor, a way back replaces the whole step. Otherwise the step's
 * text stands beside its element, or beside a mascot in the corner when there is no element to
 * stand at, and a layer may block the rest of the window. The player decides when steps change;
 * here, elements are just measured again at short intervals, since they can move without any state
 * changing.
 */
import type { Project } from '@core/library';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { fillField } from '@ui/pointing/fillField';
import { findRendered } from '@ui/pointing/findRendered';
import { LeaveFocusAlone } from '@ui/pointing/LeaveFocusAlone';
import { useScreenType } from '@ui/window/useScreenType';
import { useEffect, useState } from 'react';
import { getCurrentChapterProgress } from '../model/chapters';
import { getEditorTabSelector, type ShownEditor } from '../model/elementReferences';
import type { InAppTutorialFlowStep } from '../model/InAppTutorial';
import { interpolateTutorialText } from '../model/tutorialTexts';
import { checkIntervalMs, type TutorialPlayer, type TutorialTarget } from '../TutorialPlayer';
import { getHighlightedElement } from '../tutorialTargets';
import { BlockingLayerWithHoles } from './BlockingLayerWithHoles';
import { ElementHighlighter } from './ElementHighlighter';
import { InAppTutorialDialog } from './InAppTutorialDialog';
import { Mascot } from './Mascot';
import { findTutorialLayer, TutorialLayer, tutorialLayerZIndex } from './TutorialLayer';
import { TutorialTooltip, type TutorialTooltipProps } from './TutorialTooltip';
import { findHiddenPlace, type HiddenPlace } from './visibility';

interface StepDisplayerProps {
  player: TutorialPlayer;
  project: Project | null;
  onLeave(): void;
}

/** Follows elements that move without telling. */
function useRenderOften(): void {
  const update = useForceUpdate();
  // The timer catches movements that fire no event. Scroll events of inner containers don't
  // bubble, so the window hears of them only in the capture phase. Aborting the signal removes
  // both listeners at once.
  useEffect(() => {
    const timer = setInterval(update, checkIntervalMs);
    const listening = new AbortController();
    const options = { capture: true, passive: true, signal: listening.signal };
    for (const type of ['scroll', 'resize']) window.addEventListener(type, update, options);
    return () => {
      clearInterval(timer);
      listening.abort();
    };
  }, [update]);
}

/**
 * When a row of a long list is out of view, the list itself takes the part of the scroll
 * container: "above" puts the sign inside its top edge, "below" inside its bottom edge.
 */
function getHiddenPlace({ rowIs }: TutorialTarget, element: Element): HiddenPlace | null {
  if (!rowIs) return findHiddenPlace(element);
  return { direction: rowIs === 'above' ? 'top' : 'bottom', container: element.getBoundingClientRect() };
}

/** Shows the current step of a lesson: the element that it is about, and what to do there. */
export function InAppTutorialStepDisplayer({ player, project, onLeave }: StepDisplayerProps) {
  const state = useStoreValue(player.store, (current) => current);
  const screenType = useScreenType();
  useRenderOften();
  const { step, tutorial } = player;
  // Comes after the hooks, which have to run in the same order on each render.
  if (!step) return null;

  const { target, projectData, leftEditor } = state;
  const progress = getCurrentChapterProgress(tutorial.flow, state.stepIndex);
  if (leftEditor) return <WayBack leftEditor={leftEditor} progress={progress} onLeave={onLeave} />;

  const { tooltip, nextStepTrigger } = step;
  const read = (text: Parameters<typeof interpolateTutorialText>[0]) =>
    interpolateTutorialText(text, projectData, project);
  // Three ways lead to the mascot: the tooltip asks for it, the element has been missing for too
  // long, or the step names no element. The second lasts only where the player has no earlier step
  // to fall back to.
  const isStandalone = tooltip?.standalone || state.isTargetMissing || !step.elementToHighlightId;
  const element = target && getHighlightedElement(target.element);
  const hiddenPlace = target && element && getHiddenPlace(target, element);
  const layer = findTutorialLayer(element);
  // The field itself, not the highlighted element, which may be a different one. Filling in needs
  // the real input.
  const field = target?.element;
  const expected = nextStepTrigger?.valueEquals;
  const texts: Omit<TutorialTooltipProps, 'anchor' | 'layer' | 'canFold'> | null = tooltip
    ? {
        // Beside a long list, not over it.
        tooltip: target?.rowIs ? { ...tooltip, placement: 'left', mobilePlacement: 'top' } : tooltip,
        progress,
        title: read(tooltip.title),
        description: read((screenType === 'touch' && tooltip.touchDescription) || tooltip.description),
        buttonLabel: read(nextStepTrigger?.clickOnTooltipButton),
        // Gathers, because the button ends a step in which the user may have just created or named
        // something that later texts refer to.
        onClickButton: () => player.goToNextStep({ gathers: true }),
        fillAutomatically:
          typeof expected === 'string' && field?.matches('input, textarea')
            ? () => fillField(field as HTMLInputElement, expected)
            : undefined,
        onLeave,
      }
    : null;
  // A list whose row is out of view counts as seen, as the list is on screen. It then gets the
  // frame and the scroll sign together, and its tooltip. An element that is scrolled away itself
  // gets the sign alone.
  const canSeeTarget = !!element && (!hiddenPlace || !!target.rowIs);
  // Null blocks nothing, while an empty list still matters: beside the mascot it means that all
  // but the mascot is covered.
  const holes = tutorial.shouldRestrictUI ? getHoles(step, element) : null;
  // What the user has to find must stay in reach, also when the step doesn't show where it is.
  const isReachable = canSeeTarget || (!step.elementToHighlightId && !!nextStepTrigger?.clickOnTooltipButton);

  // The step index as key gives each step a fresh tooltip, so nothing folded or typed in one
  // carries over to the next. The dialog is independent of the tooltip and goes on without
  // gathering names.
  return (
    <LeaveFocusAlone>
      {element && (
        <TutorialLayer layer={layer}>
          {canSeeTarget && <ElementHighlighter element={element} hiddenPlace={null} />}
          {hiddenPlace && <ElementHighlighter element={element} hiddenPlace={hiddenPlace} />}
          {texts && canSeeTarget && !isStandalone && (
            <TutorialTooltip
              {...texts}
              key={state.stepIndex}
              anchor={element}
              layer={layer}
              canFold={false}
            />
          )}
          {texts && canSeeTarget && !isStandalone && holes && <BlockingLayerWithHoles elements={holes} />}
        </TutorialLayer>
      )}
      {texts && isStandalone && (
        <MascotTooltip {...texts} key={state.stepIndex} layer={layer} holes={isReachable ? holes : null} />
      )}
      {step.dialog && (
        <InAppTutorialDialog
          dialogContent={step.dialog}
          isLastStep={false}
          onGoOn={() => player.goToNextStep({ gathers: false })}
          onLeave={onLeave}
        />
      )}
    </LeaveFocusAlone>
  );
}

/** Where the user can click while the rest of the window is blocked. Null when it isn't. */
function getHoles(
  { disableBlockingLayer, interactsWithCanvas }: InAppTutorialFlowStep,
  element: Element | null,
): Element[] | null {
  // Stays empty for a step without an element. The test's step with a button gets [] here, and the
  // mascot then becomes the one hole.
  const own = element ? [element] : [];
  if (disableBlockingLayer) return null;
  if (!interactsWithCanvas) return own;
  // On small windows, the panels lie over the canvas.
  if (findRendered('#swipeable-drawer-container')) return null;
  // Looks in the active scene editor for either the canvas or the place where the embedded game
  // shows through. If neither is rendered, the step's own element remains the only hole.
  const canvas = findRendered(
    '#scene-editor[data-active="true"] :is(#instances-editor-canvas, #instances-editor-embedded-game-frame-hole)',
  );
  return canvas ? [...own, canvas] : own;
}

/**
 * Editors that aren't listed are called "the events sheet" below. The names pass through t()
 * there, so they double as translation keys.
 */
const editorNames: Partial<Record<ShownEditor['editor'], string>> = {
  Scene: 'the scene editor',
  Home: 'the home page',
};

/** The lesson waits while the user does something else. */
function WayBack({
  leftEditor: { editor, sceneName },
  progress,
  onLeave,
}: { leftEditor: ShownEditor } & Pick<TutorialTooltipProps, 'progress' | 'onLeave'>) {
  // The tab may be closed. Then nothing is framed, but the mascot still tells where to go.
  const tab = findRendered(getEditorTabSelector(editor, sceneName));
  return (
    <LeaveFocusAlone>
      {tab && (
        <TutorialLayer layer={findTutorialLayer(tab)}>
          <ElementHighlighter element={tab} hiddenPlace={findHiddenPlace(tab)} />
        </TutorialLayer>
      )}
      <MascotTooltip
        layer={document.body}
        tooltip={{}}
        progress={progress}
        title={t("You're leaving the game tutorial")}
        description={t('Go back to {translatedExpectedEditor}{sceneMention} to keep creating your game.', {
          translatedExpectedEditor: t(editorNames[editor] ?? 'the events sheet'),
          sceneMention: sceneName ? ` ${t('for scene "{sceneName}"', { sceneName })}` : '',
        })}
        onLeave={onLeave}
      />
    </LeaveFocusAlone>
  );
}

interface MascotTooltipProps extends Omit<TutorialTooltipProps, 'anchor' | 'canFold'> {
  /** Where the user can click beside the tooltip. Without any, everywhere. */
  holes?: Element[] | null;
}

/**
 * The mascot's element is kept in state rather than in a ref, because the tooltip and the layer
 * need it as anchor and hole: the first render has none, and setting it causes the second, which
 * adds them. The tooltip opens upwards unless the step brings its own placement.
 */
function MascotTooltip({ layer, holes, ...texts }: MascotTooltipProps) {
  const [mascot, setMascot] = useState<HTMLElement | null>(null);
  return (
    <TutorialLayer layer={layer}>
      <div
        ref={setMascot}
        id="in-app-tutorial-avatar"
        style={{
          position: 'fixed',
          left: 20,
          bottom: 20,
          width: 60,
          height: 60,
          borderRadius: '50%',
          boxShadow: '0 4px 12px rgb(0 0 0 / 45%)',
          pointerEvents: 'none',
          zIndex: tutorialLayerZIndex,
        }}
      >
        <Mascot size={60} />
      </div>
      {mascot && holes && <BlockingLayerWithHoles elements={[mascot, ...holes]} />}
      {mascot && (
        <TutorialTooltip
          {...texts}
          tooltip={{ placement: 'top', ...texts.tooltip }}
          anchor={mascot}
          layer={layer}
          canFold
        />
      )}
    </TutorialLayer>
  );
}
