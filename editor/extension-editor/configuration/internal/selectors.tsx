/*
 * Renders the form fields that pick an object type, a behavior type or a resource kind, and the
 * editor for a list of choices. The selectors turn what the project or a constant list offers into
 * options for `SelectRow`, and report a pick through `onChange`. An option that does not fit is
 * disabled rather than left out, so a value that is already set keeps its readable label. The
 * edited values belong to the caller: nothing here stores them, and a field shows a change once
 * the caller passes the new value back. The one piece of local state is whether the behavior
 * dialog is open.
 */
import { enumerateBehaviorsMetadata } from '@editor/objects/behaviors/enumerateBehaviorsMetadata';
import { NewBehaviorDialog } from '@editor/objects/behaviors/NewBehaviorDialog';
import { enumerateObjectTypes } from '@editor/project/objects/enumerateObjects';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { allResourceKinds } from '@editor/resources/resourceKinds';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { AddIcon, DeleteIcon, SearchIcon } from '@ui/icons/icons';
import { useState } from 'react';
import { Fields, FieldsLine, SelectRow, TextRow } from './fields';
import { typeIcons } from './valueTypes';

interface TypeSelectorProps {
  scope: EventsScope;
  value: string;
  onChange(type: string): void;
  disabled?: boolean;
}

interface ObjectTypeSelectorProps extends TypeSelectorProps {
  label?: string;
  /** The empty text stands for any object. */
  allowedObjectTypes?: readonly string[];
}

/**
 * The current value goes through in `props` along with `onChange` and `disabled`, while `scope` is
 * taken out because the select field has no use for it.
 */
export function ObjectTypeSelector({
  scope,
  label = t('Object type'),
  allowedObjectTypes,
  ...props
}: ObjectTypeSelectorProps) {
  // Types without a name are dropped because the entry for any object, added below, already uses
  // the empty value.
  const types = enumerateObjectTypes(scope.project, scope.eventsFunctionsExtension ?? null).filter(
    ({ name }) => name,
  );
  // Without `allowedObjectTypes` every option stays enabled. With it, 'Any object' is disabled as
  // well unless the list contains the empty text: a list of just one type leaves just that type to
  // choose.
  const options = [{ name: '', fullName: t('Any object') }, ...types].map(({ name, fullName }) => ({
    value: name,
    label: fullName,
    disabled: allowedObjectTypes && !allowedObjectTypes.includes(name),
  }));
  // The fallback uses || rather than ??, so that an empty file name also leads to the general
  // icon. The result is either an image URL or a component, and `Select` takes both.
  const icon = types.find(({ name }) => name === props.value)?.iconFilename || typeIcons.object;
  return <SelectRow {...props} label={label} options={options} icon={icon} />;
}

/** `objectType` is the type of object that the behavior must accept; empty for any. */
export function BehaviorTypeSelector({
  scope,
  objectType,
  ...props
}: TypeSelectorProps & { objectType: string }) {
  const { project, eventsFunctionsExtension = null } = scope;
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  // The same list serves the options and the icon of the current value. The dialog gets the
  // project and extension and not this list.
  const behaviors = enumerateBehaviorsMetadata(
    project.getCurrentPlatform(),
    project,
    eventsFunctionsExtension,
  );
  // A behavior with an empty `objectType` works on any object and stays enabled. One that needs a
  // certain type is enabled only when `objectType` is that very type, so it is disabled when
  // `objectType` is empty: an object of any type would not be enough for it.
  const options = behaviors.map((behavior) => ({
    value: behavior.type,
    label: behavior.fullName,
    disabled: behavior.objectType !== '' && behavior.objectType !== objectType,
  }));
  const icon = behaviors.find(({ type }) => type === props.value)?.previewIconUrl || typeIcons.behavior;
  return (
    <FieldsLine>
      <SelectRow {...props} label={t('Behavior type')} options={options} icon={icon} />
      {!props.disabled && (
        <IconButton size="small" tooltip={msg('Select a behavior')} onClick={() => setIsDialogOpen(true)}>
          <SearchIcon fontSize="small" />
        </IconButton>
      )}
      {isDialogOpen && (
        <NewBehaviorDialog
          title={t('Select a behavior')}
          project={project}
          eventsFunctionsExtension={eventsFunctionsExtension}
          objectType={objectType}
          objectBehaviorsTypes={[]}
          isChildObject={false}
          shouldShowCapabilityBehaviors
          onClose={() => setIsDialogOpen(false)}
          onChoose={(type) => {
            setIsDialogOpen(false);
            // Picking the type that is already set just closes the dialog, so the caller gets no
            // change to handle, such as an edit or a warning.
            if (type !== props.value) props.onChange(type);
          }}
        />
      )}
    </FieldsLine>
  );
}

/**
 * Needs no scope, as the resource kinds are a constant list and do not depend on the project.
 */
export const ResourceKindSelector = (props: Omit<TypeSelectorProps, 'scope'>) => (
  <SelectRow
    {...props}
    label={t('Resource kind')}
    options={allResourceKinds.map(({ kind, displayName }) => ({ value: kind, label: displayName }))}
  />
);

interface Choice {
  value: string;
  label: string;
}

interface ChoicesEditorProps {
  choices: readonly Choice[];
  setChoices(choices: Choice[]): void;
  /**
   * Decides only what a new option starts with. The value fields are text fields in both cases,
   * and values stay strings.
   */
  isNumber: boolean;
  /**
   * Hides the label fields but keeps the labels: an edit of the value copies the rest of the
   * choice.
   */
  hideLabels?: boolean;
  disabled?: boolean;
}

/**
 * Each edit passes a whole new array to `setChoices` and leaves `choices` itself untouched, so the
 * caller can compare or keep the old one.
 */
export function ChoicesEditor({ choices, setChoices, isNumber, hideLabels, disabled }: ChoicesEditorProps) {
  // A number option starts with the current count as its value: after three options comes '3'. A
  // text option starts with the translated words as its value and an empty label.
  const newChoice = isNumber
    ? { value: String(choices.length), label: t('New Option') }
    : { value: t('New Option'), label: '' };
  return (
    <Fields>
      {choices.map((choice, index) => (
        // When an option is deleted, all rows are made anew: the rest of a double click deletes no other one.
        // biome-ignore lint/suspicious/noArrayIndexKey: options have no identity, and can have the same value.
        <FieldsLine key={`${choices.length} ${index}`}>
          <TextRow
            label={t('Value')}
            labelMaxWidth={60}
            disabled={disabled}
            value={choice.value}
            onChange={(value) => setChoices(choices.with(index, { ...choice, value }))}
          />
          {!hideLabels && (
            <TextRow
              label={t('Label')}
              labelMaxWidth={60}
              placeholder={t('Label displayed in editor')}
              disabled={disabled}
              value={choice.label}
              onChange={(label) => setChoices(choices.with(index, { ...choice, label }))}
            />
          )}
          <IconButton
            size="small"
            tooltip={msg('Delete option')}
            disabled={disabled}
            onClick={() => setChoices(choices.toSpliced(index, 1))}
          >
            <DeleteIcon fontSize="small" />
          </IconButton>
        </FieldsLine>
      ))}
      <FieldsLine style={{ justifyContent: 'flex-end' }}>
        <RaisedButton
          primary
          icon={<AddIcon />}
          label={t('Add a new option')}
          disabled={disabled}
          onClick={() => setChoices([...choices, newChoice])}
        />
      </FieldsLine>
    </Fields>
  );
}
