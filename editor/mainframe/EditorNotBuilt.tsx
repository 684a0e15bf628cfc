/*
 * Centres a faded icon above a translated message, and takes the free space of its flex parent.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import type { IconProps } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import type { ComponentType } from 'react';

export interface EditorNotBuiltProps {
  Icon: ComponentType<IconProps>;
  /**
   * A descriptor instead of a finished text: it is translated at each render, so it can be
   * declared before a language is active.
   */
  message: MessageDescriptor;
}

/** A placeholder for a tab whose editor isn't built yet. */
export const EditorNotBuilt = ({ Icon, message }: EditorNotBuiltProps) => (
  <div
    style={{
      display: 'flex',
      flex: 1,
      flexDirection: 'column',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 12,
    }}
  >
    <Icon style={{ fontSize: 40, opacity: 0.35 }} />
    <Text noMargin color="secondary">
      {i18n._(message)}
    </Text>
  </div>
);
