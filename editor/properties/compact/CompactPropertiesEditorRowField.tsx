import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { tooltipEnterDelay } from '@ui/constants';
import { MarkdownText } from '@ui/text/MarkdownText';
import { memo, type ReactNode } from 'react';

interface LabelProps {
  label: string;
  markdownDescription?: string | null;
  labelColor?: 'primary' | 'secondary';
  labelMaxWidth?: number;
}

interface CompactPropertiesEditorRowFieldProps extends LabelProps {
  field: ReactNode;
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

/** Memoized: panels render with every key that is typed, and a tooltip costs more than its field. */
const Label = memo(function Label({
  label,
  markdownDescription,
  labelColor = 'secondary',
  labelMaxWidth = 150,
}: LabelProps) {
  return (
    <Tooltip
      title={markdownDescription ? <MarkdownText source={`${label} - ${markdownDescription}`} /> : label}
      enterDelay={tooltipEnterDelay}
      placement="bottom"
      describeChild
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
  );
});

/** One line of a side panel: a narrow label and a control. */
export const CompactPropertiesEditorRowField = ({
  field,
  ...label
}: CompactPropertiesEditorRowFieldProps) => (
  <Line>
    <Label {...label} />
    <span className="field">{field}</span>
  </Line>
);
