/*
 * Edits and displays a parameter that holds a leaderboard id. The choice hook decides which
 * control appears: a plain string field when leaderboards can't be managed, otherwise an
 * expression field or a list, with an administration button beside it. Both the field and its
 * inline text get the raw parameter value, and the inline text looks up the leaderboard's display
 * name to show in its place.
 */
import { toStringLiteral } from '@editor/project/stringLiterals';
import {
  getLeaderboardDisplayName,
  useLeaderboards,
} from '@editor/properties/leaderboards/LeaderboardsContext';
import {
  LeaderboardAdminButton,
  LeaderboardSelect,
  useLeaderboardChoice,
} from '@editor/properties/leaderboards/useLeaderboardChoice';
import { t } from '@foundation/i18n';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { ExpressionField } from '../../../expressions/ExpressionField';
import type { InlineParameterRenderingProps } from '../../InlineParameterRenderingProps';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { renderInlineDefault } from '../inline/renderInlineValue';
import { getInputProps } from './fieldHelpers';
import { StringField } from './textFields';

/** The value is an expression. A leaderboard that was chosen from the list is its id, as a text. */
export function LeaderboardIdField(props: ParameterFieldProps) {
  const { value, onChange, isInline, parameterMetadata } = props;
  const choice = useLeaderboardChoice({
    project: props.projectScopedContainersAccessor.getScope().project,
    value,
    toValue: toStringLiteral,
    typingModeLabel: t('Enter the leaderboard id as a text or an expression'),
  });
  // The hook above has to run before this return, since hooks must be called in the same order on
  // each render.
  if (!choice.canManage) return <StringField {...props} />;
  return (
    <TextFieldWithButtonRow
      margin={isInline ? 'none' : 'dense'}
      noFloatingLabelText={!parameterMetadata?.getDescription()}
      renderTextField={() =>
        choice.isTyping ? (
          <ExpressionField
            {...props}
            expressionType="string"
            onExtractAdditionalErrors={() => choice.errorText ?? null}
          />
        ) : (
          <LeaderboardSelect
            {...getInputProps(props)}
            ref={props.ref}
            choice={choice}
            isOptional={parameterMetadata?.isOptional()}
            value={value}
            onChange={onChange}
          />
        )
      }
      renderButton={(style) => <LeaderboardAdminButton choice={choice} style={style} />}
    />
  );
}

function InlineLeaderboard(props: InlineParameterRenderingProps) {
  const { value, parameterMetadata, InvalidParameterValue } = props;
  const { leaderboards } = useLeaderboards();
  // A name equal to the value means that the lookup has nothing better to show, for instance when
  // the value is an expression. The default rendering then takes over. An empty value is handled
  // last: it is fine for an optional parameter and marked as invalid for a required one.
  const name = getLeaderboardDisplayName(leaderboards, value);
  if (value) return name === value ? renderInlineDefault(props) : name;
  return parameterMetadata.isOptional() ? (
    t('No leaderboard chosen')
  ) : (
    <InvalidParameterValue isEmpty>{t('Choose a leaderboard')}</InvalidParameterValue>
  );
}

/**
 * Wrapped in a component because the lookup uses a hook, which a plain render function could not
 * call on its own account.
 */
export const renderInlineLeaderboardIdField = (props: InlineParameterRenderingProps) => (
  <InlineLeaderboard {...props} />
);
