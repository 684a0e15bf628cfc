/*
 * Turns code into lines of typed tokens and renders each token as a span whose class is its type,
 * which the styles of the block colour. Plain code takes the same path with one token per line, so
 * that the rendering needs no second case. The copy button takes the code as it was given, not the
 * lines shown, and a snackbar confirms a successful copy.
 */
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { msg, t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { useMemo, useState } from 'react';
import { IconButton } from '../buttons/IconButton';
import { CopyIcon } from '../icons/icons';
import { MessageSnackbar } from '../status/MessageSnackbar';
import { type ScriptToken, type ScriptTokenType, tokenizeScriptCode } from './scriptTokens';

/** On dark and on light backgrounds. */
const colors: Partial<Record<ScriptTokenType, [string, string]>> = {
  keyword: ['#c792ea', '#7c3aed'],
  boolean: ['#c792ea', '#7c3aed'],
  string: ['#ecc48d', '#b45309'],
  comment: ['#7f9494', '#64748b'],
  number: ['#f78c6c', '#b91c1c'],
  operator: ['#89ddff', '#0f766e'],
  punctuation: ['#89ddff', '#0f766e'],
  identifier: ['#82aaff', '#1d4ed8'],
  plain: ['#d6deeb', '#0f172a'],
};

/**
 * The last entry makes one rule per token type, so that a new colour in the table needs no change
 * here. A line is as wide as its text, but at least as wide as the block: the background of a
 * marked line thus reaches the end of a long text that scrolls. The padding on the right keeps
 * that end clear of the copy button, and line numbers stay out of a selection made by hand.
 */
const Block = styled('div')(({ theme }) => ({
  position: 'relative',
  '& pre': {
    margin: 0,
    padding: '6px 0',
    borderRadius: 6,
    overflow: 'auto',
    userSelect: 'text',
    font: '12px/18px Monaco, "Courier New", monospace',
    backgroundColor: theme.palette.mode === 'dark' ? '#10151c' : '#f8fafc',
  },
  '& .line': { display: 'flex', width: 'max-content', minWidth: '100%', paddingRight: 36 },
  '& .line.marked': {
    backgroundColor: 'color-mix(in srgb, var(--theme-message-error-color) 25%, transparent)',
  },
  '& .lineNumber': {
    width: 36,
    paddingRight: 10,
    flexShrink: 0,
    textAlign: 'right',
    userSelect: 'none',
    color: theme.palette.mode === 'dark' ? '#8494a4' : '#5b6b7f',
  },
  '& .copy': {
    position: 'absolute',
    top: 2,
    right: 2,
    borderRadius: 6,
    backgroundColor: theme.palette.mode === 'dark' ? '#10151c' : '#f8fafc',
  },
  ...Object.fromEntries(
    Object.entries(colors).map(([type, [dark, light]]) => [
      `& .${type}`,
      {
        color: theme.palette.mode === 'dark' ? dark : light,
        ...(type === 'comment' && { fontStyle: 'italic' }),
      },
    ]),
  ),
}));

interface LightweightJavaScriptCodeBlockProps {
  code: string;
  /** From 1. */
  highlightedLineNumber?: number | null;
  showLineNumbers?: boolean;
  /** In pixels. */
  maxHeight?: number;
  /** For other languages: without colours. */
  isPlain?: boolean;
}

/**
 * Gives the same shape as the tokenizer: 'a\n\nb' becomes one token, an empty list and one token.
 * The empty list matters, as the rendering fills such lines with a zero-width space to keep their
 * height.
 */
const splitIntoPlainLines = (code: string): ScriptToken[][] =>
  code.split(/\r?\n/).map((text) => (text ? [{ type: 'plain', text }] : []));

/** Shows a script without loading the code editor. */
export function LightweightJavaScriptCodeBlock({
  code,
  highlightedLineNumber,
  showLineNumbers = true,
  maxHeight = 260,
  isPlain = false,
}: LightweightJavaScriptCodeBlockProps) {
  // Tabs become two spaces for display only. The result is kept, so that showing or hiding the
  // snackbar doesn't tokenize the script again.
  const lines = useMemo(() => {
    const shown = code.replaceAll('\t', '  ');
    return isPlain ? splitIntoPlainLines(shown) : tokenizeScriptCode(shown);
  }, [code, isPlain]);
  // Set once the clipboard has accepted the text, and reset when the snackbar hides. A failed copy
  // leaves it false and is only logged.
  const [isCopied, setIsCopied] = useState(false);
  return (
    <Block>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also by keyboard */}
      <pre style={{ maxHeight }} tabIndex={0}>
        {lines.map((tokens, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a line has no other identity
          <div key={index} className={index + 1 === highlightedLineNumber ? 'line marked' : 'line'}>
            {showLineNumbers && <span className="lineNumber">{index + 1}</span>}
            <span>
              {tokens.length === 0 && '\u200b'}
              {tokens.map(({ type, text }, tokenIndex) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: as for lines
                <span key={tokenIndex} className={type}>
                  {text}
                </span>
              ))}
            </span>
          </div>
        ))}
      </pre>
      <span className="copy">
        <IconButton
          size="small"
          tooltip={msg('Copy the code')}
          onClick={() =>
            copyTextToSystemClipboard(code).then(
              () => setIsCopied(true),
              (error) => console.error('Unable to copy the code:', error),
            )
          }
        >
          <CopyIcon style={{ fontSize: 16 }} />
        </IconButton>
      </span>
      <MessageSnackbar
        visible={isCopied}
        message={t('Copied to clipboard!')}
        hide={() => setIsCopied(false)}
      />
    </Block>
  );
}
