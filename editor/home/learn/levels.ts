import { msg } from '@foundation/i18n';

/** How much a lesson asks of its reader. */
export const levels = {
  beginner: { label: msg('Beginner'), color: '#3BF7F4' },
  intermediate: { label: msg('Intermediate'), color: '#FFBC57' },
  advanced: { label: msg('Advanced'), color: '#FF8569' },
};
