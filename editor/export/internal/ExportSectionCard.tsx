/*
 * Draws a large button with an icon, a label and a description, for choosing one way or platform
 * to export to. It keeps no state: a click only calls the onClick that was passed in.
 */
import { t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { StatusChip } from '@ui/chips/StatusChip';
import { CollapsedIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';

interface ExportSectionCardProps {
  id: string;
  icon: ReactNode;
  label: string;
  description: string;
  /**
   * Shrinks the label to the size of a subtitle, for the less prominent choices.
   */
  small?: boolean;
  /**
   * Adds the "Easiest" chip beside the label.
   */
  highlighted?: boolean;
  disabled: boolean;
  onClick(): void;
}

/**
 * What is left in "button" is id, disabled and onClick, which go to ButtonBase unchanged. A prop
 * added to the interface also ends up there unless it is taken out by name first.
 */
export const ExportSectionCard = ({
  icon,
  label,
  description,
  small,
  highlighted,
  ...button
}: ExportSectionCardProps) => (
  <ButtonBase
    {...button}
    sx={{
      gap: 2,
      padding: 2,
      textAlign: 'start',
      border: 1,
      borderColor: 'text.disabled',
      borderRadius: '8px',
      boxShadow: 2,
      '&:hover, &.Mui-focusVisible': { backgroundColor: 'action.hover', borderColor: 'text.primary' },
      '&.Mui-disabled': { opacity: 0.5 },
    }}
  >
    {icon}
    <span style={{ flex: 1, display: 'grid' }}>
      <Text noMargin displayInlineAsSpan size={small ? 'sub-title' : 'block-title'}>
        {label}
        {highlighted && (
          <span style={{ marginLeft: 8 }}>
            <StatusChip size="small" tone="success" label={t('Easiest')} />
          </span>
        )}
      </Text>
      <Text noMargin displayInlineAsSpan color="secondary">
        {description}
      </Text>
    </span>
    <CollapsedIcon />
  </ButtonBase>
);
