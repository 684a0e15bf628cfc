/*
 * Shows the current page between two arrow buttons. It keeps no page of its own: a click reports
 * the wanted page through onChange, and nothing moves until the caller passes it back.
 */
import { msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { BackIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { ArrowRight } from 'lucide-react';

const NextIcon = outlineIcon(ArrowRight);

interface PagerProps {
  /** Counts from 1. */
  page: number;
  /**
   * At least 1, and not below page: the arrows stop where page equals 1 or pageCount, not beyond.
   */
  pageCount: number;
  /** The list is shown as a whole for now. */
  disabled?: boolean;
  /**
   * Gets the page to go to, not a step: from page 3 of 5, that is 2 or 4.
   */
  onChange(page: number): void;
}

/** Turns the pages of a list. */
export const Pager = ({ page, pageCount, disabled = false, onChange }: PagerProps) => (
  <div style={{ display: 'flex', alignItems: 'center' }}>
    <IconButton
      size="small"
      color="default"
      tooltip={msg('Previous page')}
      disabled={disabled || page === 1}
      onClick={() => onChange(page - 1)}
    >
      <BackIcon fontSize="small" />
    </IconButton>
    <Text
      noMargin
      style={{
        minWidth: 32,
        textAlign: 'center',
        fontVariantNumeric: 'tabular-nums',
        opacity: disabled ? 0.6 : 1,
      }}
    >
      {disabled || pageCount === 1 ? '1' : `${page}/${pageCount}`}
    </Text>
    <IconButton
      size="small"
      color="default"
      tooltip={msg('Next page')}
      disabled={disabled || page === pageCount}
      onClick={() => onChange(page + 1)}
    >
      <NextIcon fontSize="small" />
    </IconButton>
  </div>
);
