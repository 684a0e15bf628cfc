/*
 * Maps the editor's own sizes, colours and flags to a Typography of MUI. Flags turn into an
 * element or into inline styles, and those styles come after the caller's, so that a flag wins
 * over `style`.
 */
import Typography, { type TypographyProps } from '@mui/material/Typography';
import type { CSSProperties, ElementType, ReactNode, Ref } from 'react';

/**
 * The variant also decides the element unless a flag does: 'title' becomes an h2, 'body' a
 * paragraph.
 */
const variants = {
  'bold-title': 'h1',
  title: 'h2',
  'section-title': 'h3',
  'block-title': 'h4',
  'sub-title': 'h5',
  body: 'body1',
  body2: 'body2',
  'body-small': 'caption',
} as const;

const colors = { primary: 'textPrimary', secondary: 'textSecondary', error: 'error', inherit: 'inherit' };

export type TextSize = keyof typeof variants;
export type TextColor = keyof typeof colors;

/**
 * The omitted props are declared anew: `color` takes the names above, and `hidden` sets the
 * visibility instead of the HTML attribute, which would give up the place.
 */
export interface TextProps extends Omit<TypographyProps, 'color' | 'hidden' | 'ref'> {
  children?: ReactNode;
  ref?: Ref<HTMLElement>;
  style?: CSSProperties;
  size?: TextSize;
  color?: TextColor;
  noShrink?: boolean;
  noMargin?: boolean;
  allowSelection?: boolean;
  /** False for names and keys, which browsers must not translate. */
  allowBrowserAutoTranslate?: boolean;
  displayInlineAsSpan?: boolean;
  displayAsListItem?: boolean;
  /** For texts with blocks in them, which a paragraph may not hold. */
  displayAsBlockContainer?: boolean;
  tooltip?: string;
  /** Invisible, but keeps its place. */
  hidden?: boolean;
}

export function Text({
  style,
  size = 'body',
  color = 'primary',
  noShrink,
  noMargin,
  allowSelection,
  allowBrowserAutoTranslate = true,
  displayInlineAsSpan,
  displayAsListItem,
  displayAsBlockContainer,
  tooltip,
  hidden,
  ...typographyProps
}: TextProps) {
  // The first flag that is set decides: span before list item before div. Without one, the empty
  // object leaves the element to the variant.
  const asElement: { component?: ElementType } = displayInlineAsSpan
    ? { component: 'span' }
    : displayAsListItem
      ? { component: 'li' }
      : displayAsBlockContainer
        ? { component: 'div' }
        : {};
  // Always written after `style`, so vertical margins given there have no effect; use `noMargin`
  // and a container for other distances.
  const margin = noMargin ? 0 : 6;
  return (
    <Typography
      variant={variants[size] ?? 'body1'}
      color={colors[color] ?? colors.primary}
      title={tooltip}
      translate={allowBrowserAutoTranslate ? undefined : 'no'}
      {...asElement}
      {...typographyProps}
      style={{
        ...style,
        ...(displayInlineAsSpan && { display: 'inline-block' }),
        ...(displayAsListItem && { display: 'list-item' }),
        ...(noShrink && { flexShrink: 0 }),
        marginTop: margin,
        marginBottom: margin,
        ...(allowSelection && { userSelect: 'text', cursor: 'text' }),
        ...(hidden && { visibility: 'hidden' }),
      }}
    />
  );
}
