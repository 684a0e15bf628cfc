import { t } from '@foundation/i18n';
import type { ReactNode } from 'react';
import { RaisedButtonWithSplitMenu } from '../buttons/buttonsWithSplitMenu';
import { FlatButton } from '../buttons/FlatButton';
import { HelpButton } from '../buttons/HelpButton';
import { RaisedButton } from '../buttons/RaisedButton';
import { TutorialButton } from '../buttons/TutorialButton';
import { AddIcon } from '../icons/icons';
import { ResponsiveRowStack } from '../layout/ResponsiveRowStack';
import { LargeSpacer } from '../layout/Spacer';
import type { MenuBuilder } from '../menus/MenuItemTemplate';
import { Text } from '../text/Text';
import { textEllipsisStyle } from '../text/textEllipsisStyle';
import { CircularProgress } from './CircularProgress';

interface EmptyStatePlaceholderProps {
  title: ReactNode;
  description: ReactNode;
  actionLabel: ReactNode;
  onAction: () => void;
  actionIcon?: ReactNode;
  actionButtonId?: string;
  actionBuildSplitMenuTemplate?: MenuBuilder;
  secondaryActionLabel?: ReactNode;
  secondaryActionIcon?: ReactNode;
  onSecondaryAction?: () => void;
  isLoading?: boolean;
  tutorialId?: string;
  helpPagePath?: string | null;
  helpPageAnchor?: string;
}

/** What to do first, in place of an empty list. */
export function EmptyStatePlaceholder(props: EmptyStatePlaceholderProps) {
  const { isLoading, tutorialId, onSecondaryAction, secondaryActionLabel, actionBuildSplitMenuTemplate } =
    props;
  const action = {
    id: props.actionButtonId,
    label: props.actionLabel,
    onClick: props.onAction,
    disabled: isLoading,
    icon: isLoading ? <CircularProgress size={24} /> : (props.actionIcon ?? <AddIcon fontSize="small" />),
  };
  const help = (
    <HelpButton label={t('Read the doc')} helpPagePath={props.helpPagePath} anchor={props.helpPageAnchor} />
  );
  return (
    <div
      className="main-action"
      style={{
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        width: '100%',
        maxWidth: 480,
        margin: 'auto',
      }}
    >
      <Text size="block-title" align="center" style={{ ...textEllipsisStyle, maxWidth: '100%' }}>
        {props.title}
      </Text>
      <Text align="center" style={{ overflowWrap: 'anywhere' }}>
        {props.description}
      </Text>
      <LargeSpacer />
      <div style={{ display: 'flex', flexDirection: 'column', alignItems: 'center', gap: 8 }}>
        <ResponsiveRowStack noMargin noResponsiveLandscape>
          {secondaryActionLabel && onSecondaryAction && (
            <FlatButton
              primary
              label={secondaryActionLabel}
              leftIcon={props.secondaryActionIcon}
              onClick={onSecondaryAction}
              disabled={isLoading}
            />
          )}
          {actionBuildSplitMenuTemplate ? (
            <RaisedButtonWithSplitMenu {...action} buildMenuTemplate={actionBuildSplitMenuTemplate} />
          ) : (
            <RaisedButton primary {...action} />
          )}
        </ResponsiveRowStack>
        {tutorialId ? (
          <TutorialButton tutorialId={tutorialId} label={t('Watch tutorial')} renderIfNotFound={help} />
        ) : (
          help
        )}
      </div>
    </div>
  );
}
