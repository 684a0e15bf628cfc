/*
 * Shows lines of output in a monospace box, coloured by level, with an optional button that copies
 * them as text. Without lines it returns early with a placeholder, so there is no copy button
 * then, even if canCopy is set. A line can start with a prefix, which becomes a link when the line
 * also has a click handler.
 */
import type { GameplayTestLogLevel } from '@editor/preview/gameplayTests/results';
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { msg } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { CopyIcon } from '@ui/icons/icons';
import { OptionalLink } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import clsx from 'clsx';
import { monospaceFonts } from '../styles';

export interface GameplayTestOutputLine {
  /**
   * Doubles as the CSS class of the line: info, warn and error have a colour in Container, and a
   * level without a rule there keeps the inherited colour.
   */
  level: GameplayTestLogLevel;
  prefix?: string;
  /** Makes a link of the prefix. */
  onClickPrefix?(): void;
  message: string;
}

/**
 * The output is a flex item, so it needs a minWidth of 0 to shrink below the width of its content.
 * With pre-wrap, the line breaks inside a message are kept while long lines still wrap.
 */
const Container = styled('div')({
  display: 'flex',
  alignItems: 'flex-start',
  borderRadius: 4,
  backgroundColor: 'var(--theme-text-field-default-background-color)',
  '& .output': { flex: 1, minWidth: 0, padding: 6, overflowY: 'auto' },
  '& .line': {
    font: `11px/1.6 ${monospaceFonts}`,
    whiteSpace: 'pre-wrap',
    overflowWrap: 'anywhere',
    userSelect: 'text',
  },
  '& .info': { color: 'var(--theme-link-color)' },
  '& .warn': { color: 'var(--theme-message-warning-color)' },
  '& .error': { color: 'var(--theme-message-error-color)' },
  '& .copyIcon': { fontSize: 14 },
  '& .placeholder': { flex: 1, padding: 8, textAlign: 'center' },
});

interface GameplayTestOutputPanelProps {
  lines: GameplayTestOutputLine[];
  placeholder: string;
  canCopy?: boolean;
  /**
   * In pixels. Without it the box grows with its lines; with it the surplus scrolls inside.
   */
  maxHeight?: number;
}

export function GameplayTestOutputPanel({
  lines,
  placeholder,
  canCopy,
  maxHeight,
}: GameplayTestOutputPanelProps) {
  if (lines.length === 0)
    return (
      <Container>
        <div className="placeholder">
          <Text noMargin size="body-small" color="secondary">
            {placeholder}
          </Text>
        </div>
      </Container>
    );
  const copy = () =>
    copyTextToSystemClipboard(
      lines.map(({ prefix, message }) => (prefix ? `${prefix} ${message}` : message)).join('\n'),
    ).catch((error) => console.error('[GameplayTestOutputPanel] Unable to copy the output:', error));
  return (
    <Container>
      <div className="output" style={{ maxHeight }}>
        {lines.map(({ level, prefix, onClickPrefix, message }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a result never move
          <div key={index} className={clsx('line', level)}>
            {prefix && (
              <span className="linePrefix">
                <OptionalLink href={onClickPrefix && '#'} onClick={onClickPrefix}>
                  {prefix}
                </OptionalLink>{' '}
              </span>
            )}
            {message}
          </div>
        ))}
      </div>
      {canCopy && (
        <IconButton size="small" tooltip={msg('Copy the output')} onClick={copy}>
          <CopyIcon className="copyIcon" />
        </IconButton>
      )}
    </Container>
  );
}
