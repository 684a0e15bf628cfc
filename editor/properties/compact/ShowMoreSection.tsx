/*
 * A list that ends in a button to unfold or fold its content.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { type ReactNode, useState } from 'react';
import { CollapseIcon, ExpandIcon } from '../internal/icons';

interface ShowMoreSectionProps {
  children: ReactNode;
  uncollapsedByDefault?: boolean;
}

export function ShowMoreSection({ children, uncollapsedByDefault = false }: ShowMoreSectionProps) {
  // The prop counts on mount only; later changes to it don't move the section.
  const [isExpanded, setIsExpanded] = useState(uncollapsedByDefault);
  const Icon = isExpanded ? CollapseIcon : ExpandIcon;
  // Folded children are unmounted, so any state they hold themselves is lost.
  return (
    <ColumnStack noMargin noOverflowParent>
      {isExpanded && children}
      <FlatButton
        key="toggle"
        fullWidth
        primary
        leftIcon={<Icon style={{ fontSize: 18 }} />}
        label={isExpanded ? t('Show less') : t('Show more')}
        onClick={() => setIsExpanded(!isExpanded)}
      />
    </ColumnStack>
  );
}
