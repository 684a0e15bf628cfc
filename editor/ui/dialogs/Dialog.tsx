import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { msg } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import MuiDialog, { type DialogProps as MuiDialogProps } from '@mui/material/Dialog';
import { styled, useTheme } from '@mui/material/styles';
import { type KeyboardEvent, type ReactNode, useContext, useId } from 'react';
import { flushSync } from 'react-dom';
import { IconButton } from '../buttons/IconButton';
import { RaisedButton } from '../buttons/RaisedButton';
import { useOneAtATime } from '../buttons/useClickHandler';
import { CloseIcon } from '../icons/icons';
import { isSubmitKey } from '../keyboard/keys';
import { getAvoidSoftKeyboardStyle, useSoftKeyboardOffset } from '../keyboard/softKeyboard';
import { Column } from '../layout/Column';
import { uiPreferences } from '../preferences';
import { Text } from '../text/Text';
import { UiThemeContext } from '../themes/UiThemeContext';
import { allowRenderingInstancesClassName } from '../window/pageElements';
import { TitleBarLeftSafeArea, TitleBarRightSafeArea } from '../window/TitleBarSafeAreas';
import { useWindowSize, type WindowSize } from '../window/useWindowSize';
import { RealWindowSizeProvider } from '../window/WindowSizeProviders';
import { keepFocusInPlace } from './keepFocusInPlace';
import { useCountAsOpenedDialog } from './openedDialogsCount';

export type DialogWidth = 'xs' | 'sm' | 'md' | 'lg' | false;

export interface DialogProps {
  open: boolean;
  title?: ReactNode;
  /** For screen readers, where there is no title. */
  'aria-label'?: string;
  subtitle?: ReactNode;
  /** The main buttons, at the right. */
  actions?: ReactNode[];
  /** Buttons at the left. */
  secondaryActions?: ReactNode[];
  /** Escape, the close button and, when the preferences say so, a click outside. */
  onRequestClose?: () => void;
  /** Cmd/Ctrl+Enter and, when the preferences say so, a click outside. */
  onApply?: () => void;
  cannotBeDismissed?: boolean;
  dangerLevel?: 'warning' | 'danger';
  /** False for no limit; absent, it follows the window. */
  maxWidth?: DialogWidth;
  minHeight?: 'sm' | 'lg';
  fullHeight?: boolean;
  /** Small windows show their dialogs on the full screen unless this says otherwise. */
  fullscreen?: 'never-even-on-mobile' | 'always-even-on-desktop';
  /** Between the title and the body; doesn't scroll. */
  fixedContent?: ReactNode;
  children?: ReactNode;
  /** The body starts over, scrolled to the top, when this changes: pass the current tab. */
  bodyKey?: string;
  flexColumnBody?: boolean;
  flexBody?: boolean;
  noPadding?: boolean;
  actionsFullWidthOnMobile?: boolean;
  forceScrollVisible?: boolean;
  /** Disables the focus trap. */
  disableEnforceFocus?: boolean;
  /** The scene canvas keeps drawing behind the dialog. */
  exceptionallyStillAllowRenderingInstancesEditors?: boolean;
  topBackgroundSrc?: string;
  id?: string;
}

/** The main action of a dialog. */
export const DialogPrimaryButton = RaisedButton;

const widths: Record<WindowSize, DialogWidth> = { small: false, medium: 'md', large: 'lg', xlarge: 'lg' };
const minHeights = { lg: 'min(100% - 64px, 800px)', sm: 'min(100% - 64px, 350px)' };

const Content = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  flex: 1,
  minHeight: 0,
  overflowY: 'auto',
});

const Body = styled('div')({
  flex: 1,
  minHeight: 0,
  overflowX: 'hidden',
  overflowY: 'auto',
  '&::-webkit-scrollbar-track': { background: 'rgba(0, 0, 0, 0.04)', borderRadius: 6 },
});

function DangerStripes({ level }: { level: NonNullable<DialogProps['dangerLevel']> }) {
  const { dark, main } = useTheme().palette[level === 'warning' ? 'warning' : 'error'];
  const background = `repeating-linear-gradient(110deg, ${dark} 0 25px, ${main} 25px 40px)`;
  return <div style={{ height: 60, flexShrink: 0, background }} />;
}

export const Dialog = (props: DialogProps) => (
  <RealWindowSizeProvider>
    <DialogInRealWindow {...props} />
  </RealWindowSizeProvider>
);

function DialogInRealWindow(props: DialogProps) {
  const { open, title, onRequestClose, onApply, cannotBeDismissed, noPadding, minHeight } = props;
  const backdropClickBehavior = usePreference(uiPreferences.backdropClickBehavior);
  const { backgroundColor } = useContext(UiThemeContext).dialog;
  const { windowSize, isMobile } = useWindowSize();
  const softKeyboardOffset = useSoftKeyboardOffset();
  const titleId = useId();
  useCountAsOpenedDialog(open);
  const latestOnApply = useLatestRef(onApply);
  const applyOnce = useOneAtATime();

  const isFullScreen = props.fullscreen ? props.fullscreen === 'always-even-on-desktop' : isMobile;
  // A scroll container clips its content, including a focused button's outline: 4 px of the margin are moved inside.
  const contentSpace = noPadding
    ? { margin: 0 }
    : { margin: isFullScreen ? 4 : '12px 20px 20px 20px', padding: 4 };

  const onClose: MuiDialogProps['onClose'] = (_event, reason) => {
    if (cannotBeDismissed) return;
    if (reason === 'escapeKeyDown') onRequestClose?.();
    else if (backdropClickBehavior === 'cancel') onRequestClose?.();
    else if (backdropClickBehavior === 'apply') (onApply ?? onRequestClose)?.();
  };

  const onKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    if (!isSubmitKey(event) || !onApply) return;
    event.stopPropagation();
    event.preventDefault();
    // Fields commit their value when they lose the focus, and the caller must have it before it applies anything.
    const { activeElement } = event.currentTarget.ownerDocument;
    if (activeElement && 'blur' in activeElement) flushSync(() => (activeElement as HTMLElement).blur());
    applyOnce('apply', () => latestOnApply.current?.());
  };

  const slotProps: MuiDialogProps['slotProps'] = {
    paper: {
      id: props.id,
      'aria-label': props['aria-label'],
      className: isFullScreen ? 'safe-area-aware-container' : undefined,
      style: {
        backgroundColor,
        minHeight: props.fullHeight ? 'calc(100% - 64px)' : minHeight && minHeights[minHeight],
        ...getAvoidSoftKeyboardStyle(softKeyboardOffset),
      },
    },
  };

  return (
    <MuiDialog
      open={open}
      onClose={onClose}
      onKeyDown={onKeyDown}
      // A dialog below takes keys again at once, not when this one has faded out.
      closeAfterTransition={false}
      fullScreen={isFullScreen}
      fullWidth
      maxWidth={props.maxWidth ?? widths[windowSize] ?? 'md'}
      disableEnforceFocus={props.disableEnforceFocus}
      className={
        props.exceptionallyStillAllowRenderingInstancesEditors ? allowRenderingInstancesClassName : undefined
      }
      aria-labelledby={title ? titleId : undefined}
      slotProps={slotProps}
    >
      {props.dangerLevel && <DangerStripes level={props.dangerLevel} />}
      {props.topBackgroundSrc && (
        <div
          style={{
            position: 'absolute',
            inset: '0 24px',
            height: '100%',
            zIndex: -1,
            background: `url(${JSON.stringify(props.topBackgroundSrc)}) top / contain no-repeat`,
          }}
        />
      )}
      <Content ref={keepFocusInPlace} className="dialog-content" style={contentSpace}>
        <div
          style={{
            display: 'flex',
            justifyContent: 'space-between',
            alignItems: 'flex-start',
            flexShrink: 0,
            textAlign: 'left',
            overflowWrap: 'anywhere',
            paddingBottom: title ? 16 : 0,
          }}
        >
          <div style={{ display: 'flex', minWidth: 0 }}>
            {isFullScreen && <TitleBarLeftSafeArea backgroundColor={backgroundColor} />}
            <Column noMargin noOverflowParent>
              {title && (
                <Text size="section-title" noMargin id={titleId}>
                  {title}
                </Text>
              )}
              {props.subtitle && <Text noMargin>{props.subtitle}</Text>}
            </Column>
          </div>
          <div style={{ display: 'flex' }}>
            {onRequestClose && !cannotBeDismissed && (
              <CloseButtonArea>
                <IconButton size="small" onClick={onRequestClose} tooltip={msg('Close')}>
                  <CloseIcon />
                </IconButton>
              </CloseButtonArea>
            )}
            {isFullScreen && <TitleBarRightSafeArea backgroundColor={backgroundColor} />}
          </div>
        </div>
        {props.fixedContent && <div style={{ flexShrink: 0, paddingBottom: 8 }}>{props.fixedContent}</div>}
        <Body
          key={props.bodyKey}
          className="dialog-body"
          style={{
            ...((props.flexColumnBody || props.flexBody) && { display: 'flex' }),
            ...(props.flexColumnBody && { flexDirection: 'column' }),
            ...(props.forceScrollVisible && { overflowY: 'scroll' }),
          }}
        >
          {props.children}
        </Body>
        <ActionBar {...props} isStretched={Boolean(props.actionsFullWidthOnMobile) && isMobile} />
      </Content>
    </MuiDialog>
  );
}

/** Where the dialog covers the title bar of the window, its close button must not drag the window. */
const CloseButtonArea = styled('div')({ WebkitAppRegion: 'no-drag' });

interface ActionBarProps extends Pick<DialogProps, 'actions' | 'secondaryActions'> {
  isStretched: boolean;
}

function ActionBar({ actions = [], secondaryActions, isStretched }: ActionBarProps) {
  if (![...actions, ...(secondaryActions ?? [])].some(Boolean)) return null;
  // A gap, unlike spacers, leaves no room for buttons that render nothing.
  const groupStyle = { display: 'flex', gap: 8, minWidth: 0, flex: isStretched ? 1 : undefined };
  return (
    <div
      className="dialog-actions"
      style={{
        display: 'flex',
        flexShrink: 0,
        alignItems: 'center',
        paddingTop: 24,
        gap: 8,
        justifyContent: secondaryActions ? 'space-between' : 'flex-end',
      }}
    >
      {secondaryActions && <div style={groupStyle}>{secondaryActions}</div>}
      <div style={groupStyle}>{actions}</div>
    </div>
  );
}
