import ReactMarkdown, { type Components } from 'react-markdown';
import remarkGfm from 'remark-gfm';

const plugins = [remarkGfm];

/** The reader of markdown with tables and lists of tasks: larger than most screens that show some. */
export const Markdown = ({ source, components }: { source?: string; components: Components }) => (
  <ReactMarkdown remarkPlugins={plugins} components={components}>
    {source}
  </ReactMarkdown>
);
