import type { LocalizedText } from '@foundation/text/selectLocalizedText';
import { list } from './answers';
import { shape } from './endpoints';
import { makeServiceClient } from './makeServiceClient';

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

/** A picture that leads to a product, or to any page. */
export interface Promotion {
  id: string;
  /** What the product is, as in "asset-pack". */
  type: string;
  productId?: string;
  linkUrl?: string;
  imageUrl: string;
  imageUrlByLocale?: LocalizedText;
  mobileImageUrl: string;
  mobileImageUrlByLocale?: LocalizedText;
}

export const releaseApi = makeServiceClient('release', {
  /** Newest first. */
  'GET /release': { isPublic: true, query: shape<{ last: number }>(), answer: list<Release>('name') },
  'GET /promotion': { isPublic: true, answer: list<Promotion>('id', 'type') },
  'GET /announcement': { isPublic: true, answer: list<Announcement>('id', 'markdownMessageByLocale~') },
});
