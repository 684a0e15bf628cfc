import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { tooltipEnterDelay } from '@ui/constants';
import { MarkdownText } from '@ui/text/MarkdownText';
import type { ReactNode } from 'react';

interface CompactPropertiesEditorRowFieldProps {
  label: string;
  markdownDescription?: string | null;
  field: ReactNode;
  labelColor?: 'primary' | 'secondary';
  labelMaxWidth?: number;
}

// A label around the control names it for screen readers, and needs no id that is unique in the window.
const Line = styled('label')({
  display: 'flex',
  alignItems: 'center',
  flex: 1,
  minWidth: 0,
  gap: 4,
  '& > .label': {
    flex: 2,
    minWidth: 0,
    display: '-webkit-box',
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: 2,
    fontSize: 13,
    lineHeight: '17px',
    textOverflow: 'ellipsis',
    overflow: 'hidden',
  },
  '& > .field': { flex: 3, minWidth: 25, display: 'flex' },
});

/** One line of a side panel: a narrow label and a control. */
export function CompactPropertiesEditorRowField(props: CompactPropertiesEditorRowFieldProps) {
  const { label, markdownDescription, field, labelColor = 'secondary', labelMaxWidth = 150 } = props;
  const title = markdownDescription ? <MarkdownText source={`${label} - ${markdownDescription}`} /> : label;
  return (
    <Line>
      <Tooltip
        title={title}
        enterDelay={tooltipEnterDelay}
        placement="bottom"
        describeChild
        disableInteractive
      >
        <span
          className="label"
          style={{
            maxWidth: labelMaxWidth,
            color: `var(--theme-text-${labelColor === 'primary' ? 'default' : 'secondary'}-color)`,
          }}
        >
          {label}
        </span>
      </Tooltip>
      <span className="field">{field}</span>
    </Line>
  );
}
