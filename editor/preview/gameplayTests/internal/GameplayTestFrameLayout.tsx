/*
 * Draws the floating window around a game's iframe: a header to move, minimize and stop or close
 * it, a notice about time spent in the background, the scaled game and a footer with the run's
 * progress. The run and the pause come from `gameplayTestFrameStore`, while `useFramePlacement`
 * supplies the position, the zoom and the gestures. As long as the layout is mounted with a
 * debugger server, the game's window is registered there. Closing clears the store, which makes
 * the parent remove this layout and the iframe with it.
 */
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { keyframes, styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { CloseIcon, DragIndicatorIcon, PauseIcon, RemoveIcon, StopIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import clsx from 'clsx';
import { Maximize2 } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { gameFrameSandbox } from '../../gameFrames';
import type { PreviewDebuggerServer } from '../../PreviewDebuggerServer';
import {
  closeGameplayTestFrame,
  type GameplayTestHiddenPause,
  type GameResolution,
  gameplayTestFrameStore,
  setGameplayTestFrameHiddenPause,
} from '../frameState';
import { GameplayTestStatusChip } from '../GameplayTestStatusChip';
import { formatGameplayTestDuration, isGameplayTestRunStatusInProgress } from '../statuses';
import { getGameAreaSize, resizeDirections } from './frameGeometry';
import { useFramePlacement } from './useFramePlacement';

/**
 * Shared by the timer that dismisses the notice and the animation of its bar, so the bar runs out
 * as the notice goes.
 */
const noticeLifeMs = 12_000;
const ShowIcon = outlineIcon(Maximize2);
/**
 * Digits of equal width keep the text from shifting while the frame number changes.
 */
const figures = { fontVariantNumeric: 'tabular-nums' } as const;
/**
 * Without a `from`, the bar starts at its full width. Its `transformOrigin` makes it shrink
 * towards the left.
 */
const countdown = keyframes({ to: { transform: 'scaleX(0)' } });

/**
 * The children are styled by class from here, so a class renamed in the markup loses its rules.
 * `touchAction: 'none'` on the handles keeps the browser from taking a touch for scrolling, which
 * would cancel the drag. The resize handles lie across the window's edge, 8 pixels thick. A corner
 * has the classes of both its sides, and the extra `&.resizeHandle` makes its 12 by 12 pixels win
 * over the rules of either side.
 */
const Container = styled('section')({
  position: 'fixed',
  // Above the editors, below dialogs and menus.
  zIndex: 1100,
  borderRadius: 8,
  border: '1px solid var(--theme-toolbar-separator-color)',
  backgroundColor: 'var(--theme-surface-toolbar-background-color)',
  boxShadow: '0 6px 24px rgb(0 0 0 / 35%)',
  '&.dragging, &.resizing': { borderColor: 'var(--theme-link-color)' },
  '&.minimized': { width: 260 },
  // As wide as the game, however long their texts are.
  '& .header, & .footer, & .hiddenPauseBanner': {
    display: 'flex',
    alignItems: 'center',
    gap: 6,
    contain: 'inline-size',
  },
  '& .header': { height: 34, paddingRight: 4 },
  '& .footer': { height: 34, padding: '0 8px', justifyContent: 'space-between' },
  '& .dragHandle': {
    display: 'flex',
    flex: 1,
    alignItems: 'center',
    alignSelf: 'stretch',
    gap: 4,
    minWidth: 0,
    paddingLeft: 4,
    cursor: 'grab',
    touchAction: 'none',
  },
  '&.dragging .dragHandle': { cursor: 'grabbing' },
  '& .grip': { fontSize: 16, color: 'var(--theme-text-secondary-color)' },
  '& .headerButtons': { display: 'flex' },
  '& .headerIcon': { fontSize: 16 },
  '& .gameArea': { position: 'relative', overflow: 'hidden', backgroundColor: 'black' },
  '& .gameScaler': { position: 'absolute', left: '50%', top: '50%' },
  // The script plays: the user's mouse must not change the outcome.
  '& .gameIframe': {
    display: 'block',
    width: '100%',
    height: '100%',
    border: 0,
    pointerEvents: 'none',
    // Chromium doesn't draw a canvas below an opaque frame, but leaves out the wrong part of 3D scenes, upside down.
    opacity: 0.996,
  },
  '& .hiddenPauseBanner': {
    '--tone': 'var(--theme-link-color)',
    position: 'relative',
    alignItems: 'flex-start',
    padding: 8,
    backgroundColor: 'color-mix(in srgb, var(--tone) 14%, transparent)',
    '&.interrupted': { '--tone': 'var(--theme-message-warning-color)' },
  },
  '& .hiddenPauseIcon': { fontSize: 16, color: 'var(--tone)' },
  '& .hiddenPauseText': { flex: 1 },
  '& .hiddenPauseCountdown': {
    position: 'absolute',
    inset: 'auto 0 0',
    height: 2,
    backgroundColor: 'var(--tone)',
    transformOrigin: 'left',
    animation: `${countdown} ${noticeLifeMs}ms linear forwards`,
  },
  '& .resizeHandle': { position: 'absolute', inset: -4, touchAction: 'none' },
  '& .resizeHandle.left': { right: 'auto', width: 8, cursor: 'ew-resize' },
  '& .resizeHandle.right': { left: 'auto', width: 8, cursor: 'ew-resize' },
  '& .resizeHandle.top': { bottom: 'auto', height: 8, cursor: 'ns-resize' },
  '& .resizeHandle.bottom': { top: 'auto', height: 8, cursor: 'ns-resize' },
  '& .top.left, & .bottom.right': { '&.resizeHandle': { width: 12, height: 12, cursor: 'nwse-resize' } },
  '& .top.right, & .bottom.left': { '&.resizeHandle': { width: 12, height: 12, cursor: 'nesw-resize' } },
});

/**
 * Defined outside of the banner, so it stays the same function and the effect needn't depend on
 * it.
 */
const dismissPause = () => setGameplayTestFrameHiddenPause(null);

/**
 * Rounds to seconds first, then shows minutes from 90 seconds on: 89,400 ms gives 89 seconds,
 * while 90,000 ms gives 90 / 60 = 1.5, rounded to 2 minutes. The count of minutes is therefore at
 * least 2, and needs no singular. An interrupted run is described without its duration.
 */
function describePause({ pausedMs, isRunInterrupted }: GameplayTestHiddenPause): string {
  if (isRunInterrupted) return t('Test paused - and not run to the end');
  const seconds = Math.round(pausedMs / 1000);
  return seconds < 90
    ? t('Test paused for {seconds} seconds', { seconds })
    : t('Test paused for {minutes} minutes', { minutes: Math.round(seconds / 60) });
}

/**
 * The notice goes by itself only if the test went on. After an interrupted run it waits for the
 * user, who has to start the test again.
 */
function GameplayTestHiddenPauseBanner(pause: GameplayTestHiddenPause) {
  const { isRunInterrupted } = pause;
  // A change of `pausedMs` alone updates the text, but restarts neither the timer nor the bar's
  // animation, so the two stay in step.
  useEffect(() => {
    if (isRunInterrupted) return;
    const timer = setTimeout(dismissPause, noticeLifeMs);
    // The timer of a notice that was dismissed by hand would otherwise still fire, and could take
    // away a later notice too early.
    return () => clearTimeout(timer);
  }, [isRunInterrupted]);
  return (
    <div role="status" className={clsx('hiddenPauseBanner', { interrupted: isRunInterrupted })}>
      <PauseIcon className="hiddenPauseIcon" />
      <div className="hiddenPauseText">
        <Text noMargin>{describePause(pause)}</Text>
        <Text noMargin size="body-small" color="secondary">
          {isRunInterrupted
            ? t(
                'Varnoth stayed in the background, where the browser stops running games. This is not a test failure - run it again with this window visible.',
              )
            : t(
                'Varnoth was in the background, where the browser stops running games. The test picked up where it left off, and the pause is not counted against it.',
              )}
        </Text>
      </div>
      <IconButton size="small" tooltip={msg('Dismiss')} onClick={dismissPause}>
        <CloseIcon className="headerIcon" />
      </IconButton>
      {!isRunInterrupted && <div className="hiddenPauseCountdown" />}
    </div>
  );
}

interface GameplayTestFrameLayoutProps {
  previewIndexHtmlLocation: string;
  /**
   * The size in CSS pixels at which the game is laid out. Zooming only scales the drawing, so the
   * game's window keeps this size and the script's positions stay valid.
   */
  gameResolution: GameResolution;
  previewDebuggerServer: PreviewDebuggerServer | null;
  /**
   * Called only while a test is in progress. Otherwise the same button closes the window without
   * asking the owner.
   */
  onStopRequested(): void;
}

export function GameplayTestFrameLayout(props: GameplayTestFrameLayoutProps) {
  const { gameResolution, previewDebuggerServer } = props;
  const { runStatus, hiddenPause } = useStoreValue(gameplayTestFrameStore, (state) => state);
  // Local state: a game at another location mounts a new layout, which is shown in full again.
  const [isMinimized, setMinimized] = useState(false);
  // Handles made with `null` move the window, and those made with a direction resize it.
  const { position, zoomFactor, container, gameArea, gestureName, getHandleProps } = useFramePlacement(
    gameResolution,
    isMinimized,
  );
  const iframe = useRef<HTMLIFrameElement>(null);
  // A layout effect runs in the same commit that inserts the iframe. If the server is already
  // there, it knows the game's window before the page in it has run a script. A server that comes
  // later, or replaces another, registers the window then.
  useLayoutEffect(() => {
    // Kept in a variable because the cleanup has to unregister the very window that was
    // registered, whatever the ref holds by then.
    const gameWindow = iframe.current?.contentWindow;
    if (!gameWindow) return;
    previewDebuggerServer?.registerGameplayTestFrame(gameWindow);
    return () => previewDebuggerServer?.unregisterGameplayTestFrame(gameWindow);
  }, [previewDebuggerServer]);

  // Until a first status arrives, the footer tells that the game is starting.
  const status = runStatus?.status ?? 'launching';
  // The 'launching' assumed above doesn't count as progress: without a reported run there is
  // nothing to stop, so the button closes the window.
  const isInProgress = !!runStatus && isGameplayTestRunStatusInProgress(status);
  // `||` also replaces an empty name, which `??` would let through.
  const name = runStatus?.testName || t('Gameplay test');
  // Minimizing keeps the iframe in place, since one that is removed and put back loads its page
  // again. Only the area around it gets a zoom of 0, while the scaler inside keeps the real one.
  // The place among several tests counts from 1: index 0 of 3 shows as "1/3". Frame 0 is a valid
  // number to show, hence the check of its type rather than its truth.
  return (
    <Container
      ref={container}
      id="gameplay-test-frame"
      aria-label={t('Gameplay test')}
      className={clsx('container', gestureName, { minimized: isMinimized })}
      style={position}
    >
      <div className="header">
        <div className="dragHandle" {...getHandleProps(null)}>
          <DragIndicatorIcon className="grip" />
          <Text noMargin tooltip={name} style={textEllipsisStyle}>
            {name}
          </Text>
          {runStatus && runStatus.testsCount > 1 && (
            <Text noMargin noShrink size="body-small" color="secondary" style={figures}>
              {t('{0}/{1}', { 0: runStatus.testIndex + 1, 1: runStatus.testsCount })}
            </Text>
          )}
        </div>
        <div className="headerButtons">
          <IconButton
            size="small"
            tooltip={isMinimized ? msg('Show the game') : msg('Minimize')}
            onClick={() => setMinimized(!isMinimized)}
          >
            {isMinimized ? <ShowIcon className="headerIcon" /> : <RemoveIcon className="headerIcon" />}
          </IconButton>
          <IconButton
            size="small"
            tooltip={isInProgress ? msg('Stop the test') : msg('Close')}
            onClick={isInProgress ? props.onStopRequested : closeGameplayTestFrame}
          >
            {isInProgress ? <StopIcon className="headerIcon" /> : <CloseIcon className="headerIcon" />}
          </IconButton>
        </div>
      </div>
      {hiddenPause && <GameplayTestHiddenPauseBanner {...hiddenPause} />}
      <div
        ref={gameArea}
        className={clsx('gameArea', { hiddenGameArea: isMinimized })}
        // Clipped rather than `display: none`, which would resize the game's window.
        style={getGameAreaSize(gameResolution, isMinimized ? 0 : zoomFactor)}
      >
        <div
          className="gameScaler"
          style={{ ...gameResolution, transform: `translate(-50%, -50%) scale(${zoomFactor})` }}
        >
          <iframe
            ref={iframe}
            className="gameIframe"
            title={t('Gameplay Test')}
            tabIndex={-1}
            sandbox={gameFrameSandbox}
            // As in a window of its own. The game has another origin, which "*" stands for.
            allow="autoplay *; gamepad *"
            src={props.previewIndexHtmlLocation}
          />
        </div>
      </div>
      <div className="footer">
        <GameplayTestStatusChip size="small" status={status} />
        {typeof runStatus?.frame === 'number' && (
          <Text noMargin size="body-small" color="secondary" style={{ ...figures, ...textEllipsisStyle }}>
            {isInProgress
              ? t('frame {0}', { 0: runStatus.frame })
              : t('{0} frames in {1}', {
                  0: runStatus.frame,
                  1: formatGameplayTestDuration(runStatus.durationMs),
                })}
          </Text>
        )}
      </div>
      {!isMinimized &&
        resizeDirections.map((direction) => (
          <div
            key={direction}
            className={clsx('resizeHandle', direction.split('-'))}
            {...getHandleProps(direction)}
          />
        ))}
    </Container>
  );
}
