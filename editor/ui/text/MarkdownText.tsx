import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { isBlockedServiceUrl } from '@foundation/services/privacyFilter';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { type ComponentProps, Suspense, useMemo } from 'react';
import type { Components, ExtraProps } from 'react-markdown';
import { UsageTaggedImage } from '../media/UsageTaggedImage';

const Markdown = loadLater(async () => (await import('./internal/Markdown')).Markdown);

interface MarkdownTextProps {
  source?: string;
  translatableSource?: MessageDescriptor;
  /** A block of its own; otherwise part of the text around it. */
  isStandaloneText?: boolean;
  allowParagraphs?: boolean;
  /** Shows one line: the beginning of the first paragraph. */
  withTextEllipsis?: boolean;
  /** Takes the place of the usual elements. Must stay the same object. */
  ownComponents?: Components;
  /** Whether a link of an unusual scheme is for them. */
  isOwnLink?: (url: string) => boolean;
}

type ElementProps<Name extends keyof React.JSX.IntrinsicElements> = ComponentProps<Name> & ExtraProps;

/** Markdown may be untrusted: other URL schemes could launch local programs. */
const isSafeToOpen = (url: string) => /^(https?|mailto):/i.test(url);

export function MarkdownLink({ href, children }: ElementProps<'a'>) {
  if (!href || isBlockedServiceUrl(href) || !isSafeToOpen(href)) return <span>{children}</span>;
  return (
    <a
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      onClick={(event) => {
        event.preventDefault();
        EditorWindow.openExternalURL(href);
      }}
    >
      {children}
    </a>
  );
}

const MarkdownImage = ({ src, alt, title }: ElementProps<'img'>) =>
  typeof src === 'string' && !isBlockedServiceUrl(src) ? (
    <UsageTaggedImage src={src} alt={alt ?? ''} title={title} style={{ display: 'flex' }} />
  ) : null;

const Paragraph = ({ node, children }: ElementProps<'p'>) => {
  const text = node?.children[0];
  // What was indented by hand was meant as an entry of a list.
  return text?.type === 'text' && text.value.startsWith('\t') ? (
    <ul className="generated-list-item">
      <li>
        <p>{children}</p>
      </li>
    </ul>
  ) : (
    <p>{children}</p>
  );
};

const ParagraphWithoutElement = ({ children }: ElementProps<'p'>) => <>{children}</>;

export function MarkdownText(props: MarkdownTextProps) {
  const { isStandaloneText, allowParagraphs, withTextEllipsis, ownComponents, isOwnLink } = props;
  const source = props.translatableSource ? i18n._(props.translatableSource) : props.source;

  const components = useMemo((): Components => {
    const Shown = isStandaloneText || allowParagraphs ? Paragraph : ParagraphWithoutElement;
    return {
      a: MarkdownLink,
      img: MarkdownImage,
      p: withTextEllipsis
        ? (paragraph) => (paragraph.node?.position?.start.offset === 0 ? <Shown {...paragraph} /> : null)
        : Shown,
      ...ownComponents,
    };
  }, [isStandaloneText, allowParagraphs, withTextEllipsis, ownComponents]);

  const className = [
    'vn-markdown',
    isStandaloneText && 'standalone-text-container',
    withTextEllipsis && 'text-ellipsis',
  ];
  const Container = isStandaloneText ? 'div' : 'span';
  return (
    <Container className={className.filter(Boolean).join(' ')}>
      <Suspense fallback={source}>
        <Markdown source={source} components={components} isOwnLink={isOwnLink} />
      </Suspense>
    </Container>
  );
}
