import { type MessageDescriptor, msg } from '@foundation/i18n';

export type AccessLevel = 'owner' | 'writer' | 'reader';

const labels: Record<AccessLevel, MessageDescriptor> = {
  owner: msg('Owner'),
  writer: msg('Read & Write'),
  reader: msg('Read only'),
};

const isKnown = (level: string): level is AccessLevel => level in labels;

/** The label of a project access level; an unknown level is returned as is. */
export const getAccessLevelLabel = (level: string): MessageDescriptor =>
  isKnown(level) ? labels[level] : msg(level);
