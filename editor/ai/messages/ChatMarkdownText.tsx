import { ExtensionStoreContext } from '@editor/extensions/install/ExtensionStoreContext';
import { useCatalogue } from '@editor/services/Catalogue';
import { getHelpLink } from '@foundation/helpLinks';
import { i18n, Trans, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import Tooltip from '@mui/material/Tooltip';
import { useIconFilter } from '@ui/lists/ListIcon';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { MarkdownLink, MarkdownText } from '@ui/text/MarkdownText';
import { type ComponentProps, memo, type ReactNode, useContext, useMemo } from 'react';
import type { Components } from 'react-markdown';
import {
  type ConceptMetadata,
  conceptKindSentences,
  getConceptMetadataFromHref,
  isConceptHref,
} from './concepts';

/** Says to what a concept belongs. */
function ParentSentence({ concept }: { concept: ConceptMetadata }) {
  const { parentObject, parentBehavior, parentExtension } = concept;
  const parent = parentObject ?? parentBehavior;
  if (parent)
    return (
      <Trans
        id={
          parentObject
            ? 'It is part of object <0/> from extension <1/>.'
            : 'It is part of behavior <0/> from extension <1/>.'
        }
        components={[
          <ConceptLink key={0} concept={parent} forceNoLink />,
          parent.parentExtension && <ConceptLink key={1} concept={parent.parentExtension} forceNoLink />,
        ]}
      />
    );
  if (!parentExtension) return null;
  const state = parentExtension.alreadyAvailableInProject
    ? t('(already installed in the project)')
    : t('(install it from the Project Manager)');
  return (
    <Trans
      id="It is part of extension <0/> {0} ."
      values={{ 0: state }}
      components={[<ConceptLink key={0} concept={parentExtension} forceNoLink />]}
    />
  );
}

function ConceptDescription({ concept }: { concept: ConceptMetadata }) {
  const { kind, description, alreadyAvailableInProject } = concept;
  return (
    <>
      <b>{i18n._(conceptKindSentences[kind])}</b>
      {kind === 'Extension' && (
        <div>
          {alreadyAvailableInProject
            ? t('It is already installed/available in the project.')
            : t('You can install it from the Project Manager.')}
        </div>
      )}
      <div>
        <ParentSentence concept={concept} />
      </div>
      <MarkdownText source={description} allowParagraphs />
    </>
  );
}

/** An action, object or extension that an answer is about, with what it is in its tooltip. */
function ConceptLink({ concept, forceNoLink }: { concept: ConceptMetadata; forceNoLink?: boolean }) {
  const { name, iconSrc, helpPath } = concept;
  const iconFilter = useIconFilter(iconSrc);
  const content = (
    <>
      {iconSrc && (
        <UsageTaggedImage
          src={iconSrc}
          alt=""
          width={16}
          height={16}
          style={{ verticalAlign: 'text-bottom', marginRight: 3, filter: iconFilter }}
        />
      )}
      {name}
    </>
  );
  return (
    // What the concept is part of is explained in a tooltip of its own.
    <Tooltip disableInteractive={false} title={<ConceptDescription concept={concept} />}>
      {helpPath && !forceNoLink ? (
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

/** Shows what the link says until the concept is found: the store may still be loading, or not know it. */
function ConceptReference({ href, children }: { href: string; children: ReactNode }) {
  const store = useCatalogue(useContext(ExtensionStoreContext));
  const concept = useMemo(() => getConceptMetadataFromHref(href, store?.byName ?? {}), [href, store]);
  return concept ? <ConceptLink concept={concept} /> : children;
}

function ChatLink({ href = '', children, ...props }: ComponentProps<typeof MarkdownLink>) {
  if (isConceptHref(href)) return <ConceptReference href={href}>{children}</ConceptReference>;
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
    parts.push(text.slice(position, match.index));
    parts.push(
      isConceptHref(href) ? (
        <ConceptReference key={match.index} href={href}>
          {label}
        </ConceptReference>
      ) : (
        label
      ),
    );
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
