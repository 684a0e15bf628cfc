/*
 * Edits a value type: its name through a type selector, and the extra info, default value or
 * resource kind that the chosen type calls for. What is shown is derived from the metadata on each
 * render, with no local state. Writes are wrapped in the change callback of the caller, who
 * decides what surrounds them; for a parameter that is the breakage warning.
 */
import type { ValueTypeMetadata } from '@core/library';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { msg, t } from '@foundation/i18n';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { type Option, SelectRow, TextRow } from './fields';
import { BehaviorTypeSelector, ChoicesEditor, ObjectTypeSelector, ResourceKindSelector } from './selectors';
import type { Change } from './useDeclarationEdits';
import { resourceValueType, valueTypes } from './valueTypes';

interface ValueTypeEditorProps {
  scope: EventsScope;
  valueTypeMetadata: ValueTypeMetadata;
  change: Change;
  disabled?: boolean;
  /**
   * Shown unless set to false, as is done for fixed parameters, whose type cannot be swapped.
   */
  isTypeSelectorShown?: boolean;
  /** For what an expression returns. */
  isExpressionType?: boolean;
  /** The type of the object parameter that a behavior belongs to. */
  objectType?: string;
}

/**
 * Keyed by type name, with the truthy option first. The values are the exact texts stored as the
 * default, so the two types differ in wording and case.
 */
const booleanOptions: Record<string, [truthy: Option, falsy: Option] | undefined> = {
  yesorno: [
    { value: 'yes', label: msg('Yes') },
    { value: 'no', label: msg('No') },
  ],
  trueorfalse: [
    { value: 'True', label: msg('True') },
    { value: 'False', label: msg('False') },
  ],
};
/**
 * These values are also the prefixes under which the scope is stored in the extra info.
 */
const identifierScopes = [
  { value: 'scene', label: msg('Scene') },
  { value: 'object', label: msg('Object') },
];

/**
 * The choices are stored as a JSON array. An empty text counts as an empty array, and numbers
 * become text: [1,2] gives "1" and "2". Malformed JSON is logged and yields no choices, so the
 * form can still be drawn.
 */
function parseParameterChoices(extraInfo: string): string[] {
  try {
    return SafeExtractor.extractArray(JSON.parse(extraInfo || '[]'))?.map(String) ?? [];
  } catch (error) {
    console.error('Cannot parse parameter extraInfo: ', error);
    return [];
  }
}

/** The type of a parameter or of an expression, and the fields that this type needs. */
export function ValueTypeEditor(props: ValueTypeEditorProps) {
  const { scope, valueTypeMetadata: valueType, change, disabled, isTypeSelectorShown = true } = props;
  const type = valueType.getName();
  const extraInfo = valueType.getExtraInfo();
  const setExtraInfo = (text: string) => change(() => valueType.setExtraInfo(text));
  // The kind is the part before the suffix: "imageResource" gives "image". Other types give
  // undefined, which also hides the kind selector.
  const resourceKind = /^(.+)Resource$/.exec(type)?.[1];
  // All resource types share a single entry in the type selector, and "number" is displayed as
  // "expression". The stored name is not touched by this.
  const shownType = resourceKind ? resourceValueType : type === 'number' ? 'expression' : type;
  const defaults = booleanOptions[type];
  // Scope and name are joined without a separator: "objectScore" splits into "object" and "Score".
  // Anything not starting with "object" is read as scene scope.
  const identifierScope = extraInfo.startsWith('object') ? 'object' : 'scene';
  const identifierName = extraInfo.slice(identifierScope.length);

  // Picking another type also resets the optional flag and the default, since a default such as
  // "yes" means nothing to the next type. Picking a default makes the value optional; until then
  // the falsy option is displayed. Types marked "current" are listed only while in use, and other
  // restricted ones are left out for expressions.
  return (
    <>
      {isTypeSelectorShown && (
        <SelectRow
          label={t('Type')}
          value={shownType}
          disabled={disabled}
          icon={valueTypes.find(({ value }) => value === shownType)?.icon}
          options={valueTypes
            .filter(({ value, only }) =>
              only === 'current' ? value === type : !only || !props.isExpressionType,
            )
            .map(({ value, label }) => ({ value, label }))}
          onChange={(name) => change(() => valueType.setName(name).setOptional(false).setDefaultValue(''))}
        />
      )}
      {valueType.isObject() && (
        <ObjectTypeSelector scope={scope} disabled={disabled} value={extraInfo} onChange={setExtraInfo} />
      )}
      {valueType.isBehavior() && (
        <BehaviorTypeSelector
          scope={scope}
          objectType={props.objectType ?? ''}
          disabled={disabled}
          value={extraInfo}
          onChange={setExtraInfo}
        />
      )}
      {defaults && (
        <SelectRow
          label={t('Default value')}
          disabled={disabled}
          options={defaults}
          value={defaults[valueType.getDefaultValue() === defaults[0].value ? 0 : 1].value}
          onChange={(value) => change(() => valueType.setOptional(true).setDefaultValue(value))}
        />
      )}
      {type === 'identifier' && (
        <>
          <SelectRow
            label={t('Scope')}
            disabled={disabled}
            options={identifierScopes}
            value={identifierScope}
            onChange={(value) => setExtraInfo(value + identifierName)}
          />
          <TextRow
            label={t('Identifier name')}
            disabled={disabled}
            value={identifierName}
            onChange={(name) => setExtraInfo(identifierScope + name)}
          />
        </>
      )}
      {resourceKind && (
        <ResourceKindSelector
          disabled={disabled}
          value={resourceKind}
          onChange={(kind) => change(() => valueType.setName(`${kind}Resource`))}
        />
      )}
      {(type === 'stringWithSelector' || type === 'numberWithChoices') && (
        <ChoicesEditor
          hideLabels
          isNumber={type === 'numberWithChoices'}
          disabled={disabled}
          choices={parseParameterChoices(extraInfo).map((value) => ({ value, label: '' }))}
          setChoices={(choices) => setExtraInfo(JSON.stringify(choices.map(({ value }) => value)))}
        />
      )}
    </>
  );
}
