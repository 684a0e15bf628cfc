import { getHelpLink } from '@foundation/helpLinks';
import { i18n, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import Tooltip from '@mui/material/Tooltip';
import { MarkdownLink, MarkdownText } from '@ui/text/MarkdownText';
import { type ComponentProps, memo, type ReactNode, useMemo } from 'react';
import type { Components } from 'react-markdown';
import {
  type ConceptMetadata,
  conceptKindSentences,
  getConceptMetadataFromHref,
  isConceptHref,
} from './concepts';

/** An action, object or extension that an answer is about, with what it is in its tooltip. */
export function ConceptLink({ concept }: { concept: ConceptMetadata }) {
  const { kind, name, description, iconSrc, helpPath, parentExtension } = concept;
  const tooltip = (
    <>
      <b>{i18n._(conceptKindSentences[kind])}</b>
      {parentExtension && (
        <div>{t('It is part of extension {extensionName}.', { extensionName: parentExtension.name })}</div>
      )}
      <MarkdownText source={description} allowParagraphs />
    </>
  );
  const content = (
    <>
      {iconSrc && (
        <img
          src={iconSrc}
          alt=""
          width={16}
          height={16}
          style={{ verticalAlign: 'text-bottom', marginRight: 3 }}
        />
      )}
      {name}
    </>
  );
  return (
    <Tooltip title={tooltip}>
      {helpPath ? (
        <a
          href={helpPath}
          onClick={(event) => {
            event.preventDefault();
            EditorWindow.openExternalURL(helpPath);
          }}
        >
          {content}
        </a>
      ) : (
        <b>{content}</b>
      )}
    </Tooltip>
  );
}

function ChatLink({ href = '', children, ...props }: ComponentProps<typeof MarkdownLink>) {
  const concept = getConceptMetadataFromHref(href);
  if (concept) return <ConceptLink concept={concept} />;
  const isDocumentation = href.startsWith('/varnoth5/');
  return (
    <MarkdownLink {...props} href={isDocumentation ? getHelpLink(href.replace('/varnoth5', '')) : href}>
      {children}
    </MarkdownLink>
  );
}

/** A picture would load at once from wherever its address says, and could carry texts of the project there. */
const PictureLink = ({ src, alt }: ComponentProps<'img'>) =>
  typeof src === 'string' && <MarkdownLink href={src}>{alt || t('Picture')}</MarkdownLink>;

const linkInCode = /\[([^\]]+)\]\(([^)]+)\)/g;

/** Models also name concepts inside of blocks of code, where Markdown has no links. */
function ChatCode({ children, className }: ComponentProps<'code'>) {
  const text = typeof children === 'string' ? children : '';
  const parts: ReactNode[] = [];
  let position = 0;
  for (const match of text.matchAll(linkInCode)) {
    const [link, label, href = ''] = match;
    const concept = getConceptMetadataFromHref(href);
    parts.push(text.slice(position, match.index));
    parts.push(concept ? <ConceptLink key={match.index} concept={concept} /> : label);
    position = match.index + link.length;
  }
  return <code className={className}>{position > 0 ? [...parts, text.slice(position)] : children}</code>;
}

const ownComponents: Components = { a: ChatLink, img: PictureLink, code: ChatCode };

/** What the user or the AI has written. It is outside input: nothing in it loads or opens without a click. */
export const ChatMarkdownText = memo(function ChatMarkdownText({ source }: { source: string }) {
  return useMemo(
    () => (
      <MarkdownText
        isStandaloneText
        source={source}
        ownComponents={ownComponents}
        isOwnLink={isConceptHref}
      />
    ),
    [source],
  );
});
