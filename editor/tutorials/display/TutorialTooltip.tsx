import { t } from '@foundation/i18n';
import Popper, { type PopperPlacementType } from '@mui/material/Popper';
import { styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextButton } from '@ui/buttons/TextButton';
import { CollapsedIcon, ExpandedIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { MarkdownText } from '@ui/text/MarkdownText';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { useWindowSize } from '@ui/window/useWindowSize';
import { LogOut } from 'lucide-react';
import { useMemo, useState } from 'react';
import type { InAppTutorialTooltip } from '../model/InAppTutorial';
import { pointingColor } from './ElementHighlighter';
import { tutorialLayerZIndex } from './TutorialLayer';

const LeaveIcon = outlineIcon(LogOut);

const Bubble = styled(Popper)({
  zIndex: tutorialLayerZIndex + 1,
  boxSizing: 'border-box',
  width: 'min(300px, 90vw)',
  padding: '6px 12px 12px',
  border: `1px solid ${pointingColor}`,
  borderRadius: 10,
  background: 'var(--theme-surface-toolbar-background-color)',
  color: 'var(--theme-text-default-color)',
  boxShadow: '0 4px 16px rgb(0 0 0 / 35%)',
  fontSize: 14,
  lineHeight: '20px',
  overflowWrap: 'anywhere',
  '& > .arrow': { position: 'absolute', width: 12, height: 12 },
  // The arrow itself is moved with a transformation, which a rotation would turn.
  '& > .arrow::before': {
    content: '""',
    display: 'block',
    width: 10,
    height: 10,
    background: 'var(--theme-surface-toolbar-background-color)',
    border: `solid ${pointingColor}`,
    borderWidth: '1px 0 0 1px',
  },
  '&[data-popper-placement^="bottom"] > .arrow': { top: -6, '&::before': { rotate: '45deg' } },
  '&[data-popper-placement^="top"] > .arrow': { bottom: -6, '&::before': { rotate: '225deg' } },
  '&[data-popper-placement^="left"] > .arrow': { right: -6, '&::before': { rotate: '135deg' } },
  '&[data-popper-placement^="right"] > .arrow': { left: -6, '&::before': { rotate: '315deg' } },
  '& p': { margin: '6px 0 0' },
  '& .header': { display: 'flex', alignItems: 'center', gap: 8, minHeight: 28, fontSize: 13 },
});

export interface TutorialTooltipProps {
  anchor: Element;
  layer: HTMLElement;
  /** With texts for the user, in which nothing is left to replace. */
  title: string;
  description: string;
  tooltip: Pick<InAppTutorialTooltip, 'placement' | 'mobilePlacement' | 'image'>;
  /** How much of the chapter is done, in percent. */
  progress: number;
  /** It isn't about an element, and may lie over what the user works on. */
  canFold: boolean;
  buttonLabel?: string;
  onClickButton?(): void;
  /** Types the expected text into the field. */
  fillAutomatically?: () => void;
  onLeave(): void;
}

/** Numbers in brackets count what the user does: they don't make it another text. */
const withoutBrackets = (text: string): string => text.replace(/\(.*\)/g, '');

export function TutorialTooltip(props: TutorialTooltipProps) {
  const { anchor, layer, title, description, tooltip, canFold, buttonLabel, fillAutomatically } = props;
  const { isMobile } = useWindowSize();
  const text = withoutBrackets(title + description);
  const [foldedText, setFoldedText] = useState<string | null>(null);
  const [arrow, setArrow] = useState<HTMLElement | null>(null);
  const isFolded = canFold && foldedText === text;
  // Popper starts anew with each new list.
  const modifiers = useMemo(
    () => [
      { name: 'offset', options: { offset: [0, 12] } },
      { name: 'arrow', options: { element: arrow, padding: 8 } },
      { name: 'flip', options: { fallbackPlacements: ['top', 'bottom', 'left', 'right'] } },
      { name: 'preventOverflow', options: { padding: 8 } },
    ],
    [arrow],
  );

  return (
    <Bubble
      open
      id="in-app-tutorial-tooltip-displayer"
      role="status"
      anchorEl={anchor}
      container={layer}
      placement={
        ((isMobile && tooltip.mobilePlacement) || tooltip.placement || 'bottom') as PopperPlacementType
      }
      modifiers={modifiers}
    >
      <span ref={setArrow} id="arrow-popper" className="arrow" />
      <div className="header">
        {isFolded ? (
          <span style={{ ...textEllipsisStyle, flex: 1 }}>{title || description}</span>
        ) : (
          <>
            <span style={{ flex: 1 }}>{`${props.progress}%`}</span>
            <TextButton
              icon={<LeaveIcon fontSize="small" />}
              label={t('Quit tutorial')}
              onClick={props.onLeave}
            />
          </>
        )}
        {canFold && (
          <IconButton
            size="small"
            aria-label={isFolded ? t('Unfold') : t('Fold')}
            aria-expanded={!isFolded}
            onClick={() => setFoldedText(isFolded ? null : text)}
          >
            {isFolded ? <CollapsedIcon fontSize="small" /> : <ExpandedIcon fontSize="small" />}
          </IconButton>
        )}
      </div>
      {!isFolded && (
        <>
          {title && (
            <strong>
              <MarkdownText source={title} allowParagraphs />
            </strong>
          )}
          {description && <MarkdownText source={description} allowParagraphs />}
          {tooltip.image && (
            <img
              src={tooltip.image.dataUrl}
              alt={t('Tutorial helper')}
              style={{
                display: 'block',
                width: tooltip.image.width ?? '100%',
                maxWidth: isMobile ? 150 : '100%',
                maxHeight: isMobile ? 150 : undefined,
                marginTop: 8,
              }}
            />
          )}
          <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8, marginTop: 8 }}>
            {buttonLabel && <RaisedButton primary label={buttonLabel} onClick={props.onClickButton} />}
            {fillAutomatically && (
              <TextButton primary label={t('Fill automatically')} onClick={fillAutomatically} />
            )}
          </div>
        </>
      )}
    </Bubble>
  );
}
