import ReactMarkdown, { type Components } from 'react-markdown';
import remarkGfm from 'remark-gfm';

const plugins = [remarkGfm];

/** The Markdown renderer, with tables and task lists. It is larger than most screens that use it. */
export const Markdown = ({ source, components }: { source?: string; components: Components }) => (
  <ReactMarkdown remarkPlugins={plugins} components={components}>
    {source}
  </ReactMarkdown>
);
