/*
 * Renders the label text of compact fields, and the tooltips of both labels and left icons. The
 * tooltip of a label repeats it, followed by the Markdown description if there is one, so a label
 * cut off after two lines can still be read. Both kinds of tooltip share one delay and one
 * placement.
 */
import Tooltip from '@mui/material/Tooltip';
import { memo, type ReactNode } from 'react';
import { tooltipEnterDelay } from '../../constants';
import { MarkdownText } from '../../text/MarkdownText';
import { Text } from '../../text/Text';

export interface CompactLabelProps {
  /**
   * A string keeps the memo effective; an element made anew on each render counts as a changed
   * prop.
   */
  label: ReactNode;
  /** Added to the tooltip of the label. */
  markdownDescription?: string | null;
  /**
   * Anything but 'primary' gives the secondary colour, also when it is left out.
   */
  labelColor?: 'primary' | 'secondary';
}

/**
 * The clamp needs the -webkit-box display and the vertical orientation to work. The maximum height
 * is two lines of 17px, so it must change along with the line height.
 */
const twoLines = {
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 2,
  overflow: 'hidden',
  fontSize: 13,
  lineHeight: '17px',
  maxHeight: 34,
} as const;

const CompactText = ({ label, labelColor }: CompactLabelProps) => (
  <Text noMargin color={labelColor === 'primary' ? 'primary' : 'secondary'} style={twoLines}>
    {label}
  </Text>
);

/** Close to what it explains, without covering it. */
const tooltipPlace = { popper: { modifiers: [{ name: 'offset', options: { offset: [0, -10] } }] } };

/** Memoized: forms render with every key that is typed, and a tooltip costs more than its field. */
export const CompactLabel = memo(function CompactLabel(props: CompactLabelProps & { hideTooltip?: boolean }) {
  // MUI's Tooltip attaches its ref and listeners to its child, and the div around the text
  // receives them.
  return props.hideTooltip ? (
    <CompactText {...props} />
  ) : (
    <Tooltip
      describeChild
      placement="bottom"
      enterDelay={tooltipEnterDelay}
      slotProps={tooltipPlace}
      title={
        props.markdownDescription ? (
          <>
            {props.label} - <MarkdownText source={props.markdownDescription} />
          </>
        ) : (
          props.label
        )
      }
    >
      <div style={{ minWidth: 0 }}>
        <CompactText {...props} />
      </div>
    </Tooltip>
  );
});

interface LeftIconTooltipProps {
  title: ReactNode;
  /**
   * A single element that can take a ref and event props, for the same reason.
   */
  children: React.ReactElement;
}

export const LeftIconTooltip = ({ title, children }: LeftIconTooltipProps) =>
  title ? (
    <Tooltip
      describeChild
      title={title}
      placement="bottom"
      enterDelay={tooltipEnterDelay}
      slotProps={tooltipPlace}
    >
      {children}
    </Tooltip>
  ) : (
    children
  );
