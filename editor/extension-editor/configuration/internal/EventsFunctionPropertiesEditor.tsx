import type { EventsFunction } from '@core/library';
import {
  getFunctionDescriptionExample,
  getFunctionFullNameExample,
} from '@editor/events-sheet/eventsFunctionNaming';
import {
  editExtension,
  ensureProperParameters,
  findFunctionsContainer,
} from '@editor/extensions/edits/ExtensionScope';
import { getSentenceErrorText } from '@editor/extensions/edits/getSentenceErrorText';
import { changeReturnType, getFixedParametersCount, getFunction } from '@editor/extensions/edits/parameters';
import { mapFor } from '@editor/project/mapFor';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { ShowMoreSection } from '@editor/properties/compact/ShowMoreSection';
import { isAbsoluteHttpUrl, isRelativeHelpPath } from '@foundation/helpLinks';
import { i18n, msg, t } from '@foundation/i18n';
import { HelpButton } from '@ui/buttons/HelpButton';
import { CompactTextAreaField } from '@ui/compactFields/CompactTextAreaField';
import { CompactToggleField } from '@ui/compactFields/CompactToggleField';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Fields, FieldsLine, SelectRow, TextRow } from './fields';
import { type Change, useBreakageWarning, useDeclarationEdits, useTextEdits } from './useDeclarationEdits';
import { ValueTypeEditor } from './ValueTypeEditor';

const functionTypes = [
  ['Action', msg('Action')],
  ['Condition', msg('Condition')],
  ['Expression', msg('Expression')],
  ['ExpressionAndCondition', msg('Expression and condition')],
  ['ActionWithOperator', msg('Action with operator')],
] as const;

export function getFunctionHelpPagePath(scope: EventsScope): string {
  if (scope.eventsBasedBehavior) return '/behaviors/events-based-behaviors';
  return scope.eventsBasedObject ? '/behaviors/events-based-objects' : '/events/functions';
}

/** The kind of a function, and what the events sheet shows for it. */
export function EventsFunctionPropertiesEditor({
  accessor,
  freezeEventsFunctionType,
}: {
  accessor: ProjectScopedContainersAccessor;
  freezeEventsFunctionType?: boolean;
}) {
  const scope = accessor.getScope();
  const change = useDeclarationEdits(scope);
  const eventsFunction = getFunction(scope);
  const type = eventsFunction.getFunctionType();
  const form = { scope, eventsFunction, change };

  const warnAboutBreakage = useBreakageWarning();
  const setFunctionType = (value: string) => {
    const apply = () => {
      eventsFunction.setFunctionType(Number(value));
      // An action with an operator has no parameters of its own, not even those for its owner.
      ensureProperParameters(scope);
    };
    warnAboutBreakage(() => editExtension(scope, apply, { refactors: true }));
  };

  return (
    <Fields>
      <SelectRow
        label={t('Function type')}
        disabled={freezeEventsFunctionType}
        value={String(type)}
        options={functionTypes.map(([name, label]) => ({ value: String(vn.EventsFunction[name]), label }))}
        onChange={setFunctionType}
      />
      {type === vn.EventsFunction.ActionWithOperator ? (
        <GetterFields accessor={accessor} />
      ) : (
        <TextFields {...form} />
      )}
      {eventsFunction.isExpression() && (
        <ValueTypeEditor
          scope={scope}
          isExpressionType
          valueTypeMetadata={eventsFunction.getExpressionType()}
          change={(apply) => warnAboutBreakage(() => changeReturnType(accessor, apply))}
        />
      )}
      <ShowMoreSection>
        <AdvancedFields {...form} />
      </ShowMoreSection>
    </Fields>
  );
}

interface FormProps {
  scope: EventsScope;
  eventsFunction: EventsFunction;
  change: Change;
}

function TextFields({ scope, eventsFunction }: FormProps) {
  const change = useTextEdits(scope);
  const type = eventsFunction.getFunctionType();
  const isAlsoCondition = type === vn.EventsFunction.ExpressionAndCondition;
  return (
    <>
      <TextRow
        label={t('Full name')}
        description={t('Full name displayed in editor')}
        placeholder={i18n._(getFunctionFullNameExample(type, eventsFunction.getExpressionType()))}
        value={eventsFunction.getFullName()}
        onChange={(text) => change(() => eventsFunction.setFullName(text))}
      />
      <CompactTextAreaField
        label={
          isAlsoCondition ? t('Description (will be prefixed by "Compare" or "Return")') : t('Description')
        }
        labelColor="secondary"
        markdownDescription={i18n._(getFunctionDescriptionExample(type, eventsFunction.getExpressionType()))}
        rows={2}
        value={eventsFunction.getDescription()}
        onChange={(text) => change(() => eventsFunction.setDescription(text))}
      />
      {type !== vn.EventsFunction.Expression && (
        <CompactTextAreaField
          label={
            isAlsoCondition && getFixedParametersCount(scope) > 0
              ? t('Sentence in Events Sheet (automatically suffixed by "of _PARAM0_")')
              : t('Sentence in Events Sheet')
          }
          labelColor="secondary"
          placeholder={msg('Note: write _PARAMx_ for parameters, e.g: Flash _PARAM1_ for 5 seconds')}
          rows={2}
          value={eventsFunction.getSentence()}
          errorText={getSentenceErrorText(scope)}
          onChange={(text) => change(() => eventsFunction.setSentence(text.replace(/[\r\n]/g, '')))}
        />
      )}
    </>
  );
}

/** An action with an operator takes its texts from the expression whose value it changes. */
function GetterFields({ accessor }: { accessor: ProjectScopedContainersAccessor }) {
  const scope = accessor.getScope();
  const eventsFunction = getFunction(scope);
  const container = findFunctionsContainer(scope);
  const getters = (
    container
      ? mapFor(0, container.getEventsFunctionsCount(), (index) => container.getEventsFunctionAt(index))
      : []
  ).filter((each) => each.getFunctionType() === vn.EventsFunction.ExpressionAndCondition);
  const getter = getters.find((each) => each.getName() === eventsFunction.getGetterName());
  const options = getters.map((each) => ({
    value: each.getName(),
    label: each.getFullName() || each.getName(),
  }));
  const suffix = getFixedParametersCount(scope) > 0 ? ' of _PARAM0_' : '';
  const readOnly = { disabled: true, labelColor: 'secondary', rows: 2, onChange() {} } as const;
  return (
    <>
      <SelectRow
        label={t('Related expression and condition')}
        value={getter?.getName() ?? ''}
        options={getter ? options : [{ value: '', label: msg('Select a function...') }, ...options]}
        onChange={(name) => changeReturnType(accessor, () => eventsFunction.setGetterName(name))}
      />
      <CompactTextAreaField
        {...readOnly}
        label={t('Description')}
        value={getter ? `Change ${getter.getDescription()}` : ''}
      />
      <CompactTextAreaField
        {...readOnly}
        label={t('Sentence in Events Sheet')}
        value={getter ? `Change ${getter.getSentence()}${suffix}: [...]` : ''}
      />
    </>
  );
}

function AdvancedFields({ scope, eventsFunction, change }: FormProps) {
  const helpUrl = eventsFunction.getHelpUrl();
  const isHelpUrlValid = !helpUrl || isAbsoluteHttpUrl(helpUrl) || isRelativeHelpPath(helpUrl);
  return (
    <Fields>
      <TextRow
        label={t('Help page URL')}
        description={t(
          'Optional. Enter a full URL (starting with https://) to a help page. A help icon will appear next to the action/condition/expression title in the editor, allowing users to quickly access documentation.',
        )}
        value={helpUrl}
        errorText={!isHelpUrlValid && t('This is not a URL starting with "http://" or "https://".')}
        onChange={(text) => change(() => eventsFunction.setHelpUrl(text))}
      />
      <CompactToggleField
        label={t('Private')}
        markdownDescription={
          eventsFunction.isPrivate()
            ? t("This function won't be visible in the events editor.")
            : t('This function will be visible in the events editor.')
        }
        checked={eventsFunction.isPrivate()}
        onCheck={(checked) => change(() => eventsFunction.setPrivate(checked))}
      />
      <CompactToggleField
        label={t('Asynchronous')}
        checked={eventsFunction.isAsync()}
        onCheck={(checked) => change(() => eventsFunction.setAsync(checked))}
      />
      <CompactToggleField
        label={t('Deprecated')}
        markdownDescription={
          eventsFunction.isDeprecated()
            ? t(
                'This function is marked as deprecated. It will be displayed with a warning in the events editor.',
              )
            : t('Mark this function as deprecated to discourage its use.')
        }
        checked={eventsFunction.isDeprecated()}
        onCheck={(checked) => change(() => eventsFunction.setDeprecated(checked))}
      />
      {eventsFunction.isDeprecated() && (
        <CompactTextAreaField
          label={t('Deprecation notice')}
          labelColor="secondary"
          placeholder={msg('Example: Use "New Action Name" instead.')}
          rows={2}
          value={eventsFunction.getDeprecationMessage()}
          onChange={(text) => change(() => eventsFunction.setDeprecationMessage(text))}
        />
      )}
      {eventsFunction.isAsync() && (
        <NoticeMessage kind="info">
          {t(
            'This is an asynchronous action, meaning that the actions and sub-events following it will wait for it to end. You should use other async actions like "wait" to schedule your actions and don\'t forget to use the action "End asynchronous function" to mark the end of the action.',
          )}
          <HelpButton helpPagePath="/events/functions/asynchronous-functions" />
        </NoticeMessage>
      )}
      {scope.eventsFunctionsExtension && (
        <FieldsLine>
          <HelpButton helpPagePath={getFunctionHelpPagePath(scope)} />
        </FieldsLine>
      )}
    </Fields>
  );
}
