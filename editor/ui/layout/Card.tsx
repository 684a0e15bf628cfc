import MuiCard from '@mui/material/Card';
import CardContent from '@mui/material/CardContent';
import { type ReactNode, useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';
import { useWindowSize } from '../window/useWindowSize';
import { Column } from './Column';
import { Row } from './Row';

interface CardProps {
  children: ReactNode;
  header?: ReactNode;
  background?: 'dark' | 'medium';
  cardCornerAction?: ReactNode;
  isHighlighted?: boolean;
  disabled?: boolean;
  /** On all sides; 0 counts as absent. */
  padding?: number;
}

export function Card(props: CardProps) {
  const { isMobile } = useWindowSize();
  const { paper, message } = useContext(UiThemeContext);
  const side = isMobile ? 8 : 24;
  return (
    <MuiCard
      elevation={0}
      aria-disabled={props.disabled || undefined}
      style={{
        opacity: props.disabled ? 0.5 : 1,
        backgroundColor: paper.backgroundColor[props.background === 'dark' ? 'dark' : 'medium'],
        ...(props.isHighlighted && {
          borderStyle: 'solid',
          borderColor: message.valid,
          borderWidth: '0 0 0 4px',
        }),
      }}
    >
      <Column expand noMargin>
        {props.header && (
          <Row justifyContent="space-between" expand>
            <div
              style={{
                display: 'flex',
                alignItems: 'center',
                flex: 1,
                minWidth: 0,
                paddingLeft: side,
                paddingRight: props.cardCornerAction ? side : 0,
              }}
            >
              {props.header}
            </div>
            <Column>{props.cardCornerAction}</Column>
          </Row>
        )}
        <CardContent
          style={{ minWidth: 0, padding: props.padding || `0 ${side}px 18px ${isMobile ? 4 : 20}px` }}
        >
          {props.children}
        </CardContent>
      </Column>
    </MuiCard>
  );
}
