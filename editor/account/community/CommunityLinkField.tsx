/*
 * Draws one controlled text field for a link or user name of the profile. The caller holds the
 * text and passes the link's name, by which the icon, prefix, length limit and format check are
 * looked up in `communityLinkFields`. The row and the prefix renderer are exported too, since
 * SocialFollowField puts the same layout around a field with a button.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { TextField } from '@ui/fields/TextField';
import type { IconProps } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import type { ComponentType, ReactNode } from 'react';
import { type CommunityLinkName, communityLinkFields } from './communityLinkFields';

/** A field behind the icon of its network. */
export const CommunityFieldRow = ({
  Icon,
  children,
}: {
  Icon: ComponentType<IconProps>;
  children: ReactNode;
}) => (
  <div style={{ display: 'flex', alignItems: 'flex-start', gap: 8 }}>
    <Icon style={{ marginTop: 14, flexShrink: 0 }} />
    <div style={{ flex: 1, minWidth: 0 }}>{children}</div>
  </div>
);

/** An adornment takes room, also when it renders nothing. */
export const renderPrefix = (prefix: string | undefined): ReactNode =>
  prefix && (
    <Text noMargin color="secondary" allowBrowserAutoTranslate={false}>
      {prefix}
    </Text>
  );

interface CommunityLinkFieldProps {
  id: CommunityLinkName;
  value: string;
  onChange(text: string): void;
  disabled: boolean;
  /**
   * Also read out as the field's name where the link has no prefix.
   */
  translatableHintText: MessageDescriptor;
}

export function CommunityLinkField({ id, value, onChange, ...fieldProps }: CommunityLinkFieldProps) {
  const { Icon, prefix, maxLength, getFormattingError } = communityLinkFields[id];
  // Worked out from the value on each render, so there is no error state to reset.
  const error = getFormattingError?.(value);
  return (
    <CommunityFieldRow Icon={Icon}>
      <TextField
        {...fieldProps}
        fullWidth
        aria-label={prefix ?? i18n._(fieldProps.translatableHintText)}
        value={value}
        onChange={(_, text) => onChange(text)}
        maxLength={maxLength}
        startAdornment={renderPrefix(prefix)}
        errorText={error && i18n._(error)}
      />
    </CommunityFieldRow>
  );
}
