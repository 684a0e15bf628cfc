import { msg } from '@foundation/i18n';
import { lighten, useTheme } from '@mui/material/styles';
import { type ReactNode, useContext } from 'react';
import { IconButton } from '../buttons/IconButton';
import { CloseIcon, ErrorIcon, InfoIcon, ValidIcon, WarningIcon } from '../icons/icons';
import { Column } from '../layout/Column';
import { ResponsiveRowStack } from '../layout/ResponsiveRowStack';
import { Row } from '../layout/Row';
import { Spacer } from '../layout/Spacer';
import { Surface, type SurfaceBackground } from '../layout/Surface';
import { Text } from '../text/Text';
import { UiThemeContext } from '../themes/UiThemeContext';

export type NoticeKind = 'info' | 'warning' | 'error' | 'valid';

interface NoticeMessageProps {
  kind: NoticeKind;
  children: ReactNode;
  onHide?: () => void;
  hideButtonSize?: 'small';
  renderRightButton?: () => ReactNode;
  renderLeftIcon?: () => ReactNode;
  /** Shows the children alone. */
  contentOnly?: boolean;
  background?: SurfaceBackground;
}

const iconStyle = { fontSize: 20 };

function KindIcon({ kind }: { kind: NoticeKind }) {
  const { message } = useContext(UiThemeContext);
  if (kind === 'valid') return <ValidIcon style={iconStyle} />;
  if (kind === 'warning') return <WarningIcon htmlColor={message.warning} style={iconStyle} />;
  return kind === 'error' ? (
    <ErrorIcon htmlColor={message.error} style={iconStyle} />
  ) : (
    <InfoIcon style={iconStyle} />
  );
}

/** An inline notice. */
export function NoticeMessage(props: NoticeMessageProps) {
  const {
    kind,
    children,
    onHide,
    hideButtonSize,
    renderLeftIcon,
    renderRightButton,
    background = 'dark',
  } = props;
  const { message } = useContext(UiThemeContext);
  const { palette } = useTheme();
  const color = kind === 'info' ? undefined : message[kind];
  const isHideButtonSmall = hideButtonSize === 'small';

  const content = props.contentOnly ? (
    children
  ) : (
    <Row noMargin>
      <Column expand noOverflowParent>
        <Row alignItems="center">
          <ResponsiveRowStack
            alignItems="center"
            justifyContent="space-between"
            noMargin
            expand
            noResponsiveLandscape
          >
            <Row noMargin alignItems="center">
              {renderLeftIcon?.() ?? <KindIcon kind={kind} />}
              <Spacer />
              <Text noMargin displayAsBlockContainer style={{ flex: 1, minWidth: 0 }}>
                {children}
              </Text>
            </Row>
            {renderRightButton && (
              <div style={{ flexShrink: 0, whiteSpace: 'nowrap', margin: 8 }}>{renderRightButton()}</div>
            )}
          </ResponsiveRowStack>
        </Row>
      </Column>
      {onHide && !isHideButtonSmall && (
        <div style={{ display: 'flex', alignItems: 'center', borderLeft: `1px solid ${palette.divider}` }}>
          <IconButton color="default" tooltip={msg('Hide')} onClick={onHide}>
            <CloseIcon fontSize="small" />
          </IconButton>
        </div>
      )}
    </Row>
  );

  return (
    <Surface
      variant="outlined"
      background={background}
      style={{
        position: 'relative',
        ...(color && { borderColor: color }),
        ...(color && palette.mode === 'light' && { backgroundColor: lighten(color, 0.9) }),
      }}
    >
      {content}
      {onHide && isHideButtonSmall && (
        <div style={{ position: 'absolute', top: 0, right: 0 }}>
          <IconButton size="small" aria-label="hide" onClick={onHide}>
            <CloseIcon fontSize="small" />
          </IconButton>
        </div>
      )}
    </Surface>
  );
}
