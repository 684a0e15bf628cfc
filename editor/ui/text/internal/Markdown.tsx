import ReactMarkdown, { type Components, defaultUrlTransform } from 'react-markdown';
import remarkGfm from 'remark-gfm';

const plugins = [remarkGfm];

interface MarkdownProps {
  source?: string;
  components: Components;
  /** Keeps links of a scheme that the renderer would refuse, for the components that handle them. */
  isOwnLink?: (url: string) => boolean;
}

/** The Markdown renderer, with tables and task lists. It is larger than most screens that use it. */
export const Markdown = ({ source, components, isOwnLink }: MarkdownProps) => (
  <ReactMarkdown
    remarkPlugins={plugins}
    components={components}
    urlTransform={(url) => (isOwnLink?.(url) ? url : defaultUrlTransform(url))}
  >
    {source}
  </ReactMarkdown>
);
