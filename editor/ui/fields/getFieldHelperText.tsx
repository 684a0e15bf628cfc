import type { ReactNode } from 'react';
import { MarkdownText } from '../text/MarkdownText';

/** The helper text under a field: its error, else its hint. */
export function getFieldHelperText(errorText: ReactNode, helperMarkdownText?: string | null): ReactNode {
  return errorText || (helperMarkdownText && <MarkdownText source={helperMarkdownText} />);
}
