import type { ReactNode } from 'react';
import { MarkdownText } from '../text/MarkdownText';

/** What stands under a field: what is wrong with it, else what helps to fill it in. */
export function getFieldHelperText(errorText: ReactNode, helperMarkdownText?: string | null): ReactNode {
  return errorText || (helperMarkdownText && <MarkdownText source={helperMarkdownText} />);
}
