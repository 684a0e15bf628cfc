import { type MessageDescriptor, msg } from '@foundation/i18n';

/** Why the service doesn't register a game, by the code of its refusal. */
export const registrationErrorTexts: Record<string, MessageDescriptor> = {
  'game-creation/too-many-games': msg(
    'You have reached the maximum number of games you can register! You can unregister games in your Games Dashboard.',
  ),
};
