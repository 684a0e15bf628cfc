import Typography from '@mui/material/Typography';
import { type CSSProperties, type ReactNode, useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

interface EmptyMessageProps {
  children: ReactNode;
  align?: 'left' | 'center' | 'right';
  allowSelection?: boolean;
  tooltipText?: string;
  style?: CSSProperties;
}

/** A dimmed message for empty states. */
export function EmptyMessage({
  children,
  align = 'center',
  allowSelection,
  tooltipText,
  style,
}: EmptyMessageProps) {
  const { shadowColor } = useContext(UiThemeContext).emptyMessage;
  return (
    <Typography
      component="div"
      variant="body2"
      align={align}
      title={tooltipText}
      style={{
        // Any fainter would be unreadable in the light themes.
        opacity: 0.7,
        textShadow: `1px 1px 0px ${shadowColor}`,
        overflowWrap: 'anywhere',
        ...(allowSelection && { userSelect: 'text', cursor: 'text' }),
        ...style,
      }}
    >
      {children}
    </Typography>
  );
}

interface CenteredEmptyMessageProps {
  children: ReactNode;
  style?: CSSProperties;
  messageStyle?: CSSProperties;
}

export const CenteredEmptyMessage = ({ children, style, messageStyle }: CenteredEmptyMessageProps) => (
  <div
    style={{
      display: 'flex',
      flex: 1,
      justifyContent: 'center',
      alignItems: 'center',
      padding: 10,
      ...style,
    }}
  >
    <EmptyMessage style={messageStyle}>{children}</EmptyMessage>
  </div>
);
