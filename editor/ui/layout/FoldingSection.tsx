import Accordion, { type AccordionProps } from '@mui/material/Accordion';
import AccordionDetails from '@mui/material/AccordionDetails';
import AccordionSummary from '@mui/material/AccordionSummary';
import { type CSSProperties, type ReactNode, type Ref, useContext } from 'react';
import { ExpandedIcon } from '../icons/icons';
import { UiThemeContext } from '../themes/UiThemeContext';

interface FoldingSectionProps
  extends Pick<AccordionProps, 'id' | 'expanded' | 'defaultExpanded' | 'onChange' | 'children'> {
  kind?: 'answer';
  noMargin?: boolean;
  /** Only mounted while the section is open. */
  costlyBody?: boolean;
  ref?: Ref<HTMLDivElement>;
}

/** A section that opens and closes: holds a `FoldingSectionHeader` and a `FoldingSectionBody`. */
export function FoldingSection({ kind, noMargin, costlyBody, ...accordionProps }: FoldingSectionProps) {
  const { message, paper, toolbar } = useContext(UiThemeContext);
  const isAnswer = kind === 'answer';
  const border = isAnswer
    ? `2px solid ${message.answer.borderColor}`
    : noMargin
      ? 'none'
      : `1px solid ${toolbar.separatorColor}`;
  return (
    <Accordion
      {...accordionProps}
      elevation={0}
      square
      slotProps={{ transition: { unmountOnExit: costlyBody }, region: { role: 'group' } }}
      style={{
        backgroundColor: isAnswer ? message.answer.backgroundColor : paper.backgroundColor.medium,
        border,
        borderRadius: isAnswer ? 4 : 0,
        ...(noMargin ? { margin: 0, padding: 0 } : { marginInline: 0 }),
      }}
    />
  );
}

interface FoldingSectionHeaderProps {
  children: ReactNode;
  /** Beside the header: a click on them doesn't fold. */
  actions?: ReactNode;
  expandIcon?: ReactNode;
  noMargin?: boolean;
}

export const FoldingSectionHeader = ({
  children,
  actions,
  expandIcon,
  noMargin,
}: FoldingSectionHeaderProps) => (
  <div style={{ display: 'flex', alignItems: 'center', paddingRight: actions ? 8 : undefined }}>
    <AccordionSummary
      expandIcon={expandIcon ?? <ExpandedIcon fontSize="small" />}
      style={noMargin ? { padding: 0 } : undefined}
      sx={{
        flex: 1,
        minWidth: 0,
        minHeight: 40,
        flexDirection: 'row-reverse',
        '& .MuiAccordionSummary-expandIconWrapper': {
          color: 'text.primary',
          transform: 'rotate(-90deg)',
          '&.Mui-expanded': { transform: 'none' },
        },
        '& .MuiAccordionSummary-content, & .MuiAccordionSummary-content.Mui-expanded': {
          marginLeft: '16px',
          minWidth: 0,
        },
      }}
    >
      {children}
    </AccordionSummary>
    {actions}
  </div>
);

interface FoldingSectionBodyProps {
  children: ReactNode;
  disableGutters?: boolean;
  style?: CSSProperties;
}

export const FoldingSectionBody = ({ children, disableGutters, style }: FoldingSectionBodyProps) => (
  <AccordionDetails style={{ ...(disableGutters && { padding: 0 }), ...style }}>{children}</AccordionDetails>
);
