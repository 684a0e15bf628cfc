import type { LocalizedText } from '@foundation/text/selectLocalizedText';
import { list } from './answers';
import { makeServiceClient, shape } from './makeServiceClient';

export interface Release {
  /** The version. */
  name: string;
  /** In Markdown. */
  description?: string;
}

export interface Announcement {
  id: string;
  /** The kind of its notice. */
  type: string;
  /** "urgent", or another. */
  level: string;
  titleByLocale?: LocalizedText;
  /** In Markdown, as the other one, which is for small windows. */
  markdownMessageByLocale: LocalizedText;
  mobileMarkdownMessageByLocale?: LocalizedText;
  buttonLabelByLocale?: LocalizedText;
  buttonUrl?: string;
}

export const releaseApi = makeServiceClient('release', {
  /** Newest first. */
  'GET /release': { isPublic: true, query: shape<{ last: number }>(), answer: list<Release>('name') },
  'GET /announcement': { isPublic: true, answer: list<Announcement>('id', 'markdownMessageByLocale') },
});
