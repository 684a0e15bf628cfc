/** The arguments that only make sense with online services. */
import { hasService } from '@foundation/services/serviceUrls';
import type { JsonSchema } from './EditorFunction';

/** How their descriptions begin. */
export const forAiService = 'Only for the AI service of the chat.';
export const forAssetStore = 'Asset store (needs the online services)';

/** For models that don't belong to the online service. */
export const isUsableArgument = ({ description = '' }: JsonSchema): boolean =>
  !description.startsWith(forAiService) && (!description.startsWith(forAssetStore) || hasService('asset'));
