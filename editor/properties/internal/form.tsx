/** What the two properties editors share: the edited instances, and how a field reads and writes them. */
import type { Project } from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg, t } from '@foundation/i18n';
import { SelectOption } from '@ui/fields/SelectOption';
import { hasMixedValues, isFieldDisabled } from '../schema/fieldValues';
import type { FieldChoice, PropertiesEditorField, Schema, ValueField } from '../schema/PropertiesEditorField';

export interface FormProps<Instance> {
  schema: Schema<Instance>;
  /** Fields show the first one's value, and write to all. */
  instances: readonly Instance[];
  /** Called after every change: report it with `edit`. The field's name makes a good `mergeKey`. */
  onInstancesModified?(instances: Instance[], fieldName: string): void;
  /** Called after a change through a field with `hasImpactOnAllOtherFields`. */
  onRefreshAllFields?(): void;
  renderExtraDescriptionText?(extraDescription: string): string;
  /** Needed by resource and leaderboard fields. */
  project?: Project | null;
  projectScopedContainersAccessor?: ProjectScopedContainersAccessor;
}

export interface Form<Instance> extends FormProps<Instance> {
  first: Instance;
  change(
    field: { name: string; hasImpactOnAllOtherFields?: boolean },
    write: (instance: Instance) => void,
  ): void;
}

/** Returns null while there is nothing to edit. The form keeps no copy of the values. */
export function useForm<Instance>(props: FormProps<Instance>): Form<Instance> | null {
  const forceUpdate = useForceUpdate();
  const { instances } = props;
  const [first] = instances;
  if (first === undefined) return null;
  return {
    ...props,
    first,
    change(field, write) {
      for (const instance of instances) write(instance);
      props.onInstancesModified?.([...instances], field.name);
      if (field.hasImpactOnAllOtherFields) props.onRefreshAllFields?.();
      forceUpdate();
    },
  };
}

export interface FieldProps<Instance, Field = ValueField<Instance>> {
  form: Form<Instance>;
  field: Field;
}

/** What every control needs, whatever the type of its value. */
export function describeField<Instance>({ form, field }: FieldProps<Instance>) {
  const { instances, first, renderExtraDescriptionText } = form;
  const isMixed = hasMixedValues({ instances, field });
  const extra = field.getExtraDescription && renderExtraDescriptionText?.(field.getExtraDescription(first));
  return {
    isMixed,
    label: field.getLabel?.(first) ?? field.name,
    description: [field.getDescription?.(first), extra].filter(Boolean).join('\n') || undefined,
    disabled: isFieldDisabled({ instances, field, mixedValues: isMixed }),
  };
}

/** Writing what every instance already has is no change: controls also report when they lose the focus. */
export function writeValue<Instance, Value>(
  form: Form<Instance>,
  field: {
    name: string;
    getValue(instance: Instance): Value | null;
    setValue?(instance: Instance, value: Value): void;
  },
  value: NoInfer<Value>,
): void {
  if (form.instances.some((instance) => field.getValue(instance) !== value))
    form.change(field, (instance) => field.setValue?.(instance, value));
}

export const getMultipleValuesText = (): string => t('(Multiple values)');

export const getEntryKey = <Instance,>(entry: PropertiesEditorField<Instance>, index: number): string =>
  `${index}:${entry.name}`;

/** Declared by object types that have an editor of their own, to get a button for it. It is no value. */
export const editButtonMarker = 'PLEASE_ALSO_SHOW_EDIT_BUTTON_THANKS';

export const renderChoices = (choices: FieldChoice[]) =>
  choices.map(({ value, label, labelIsUserDefined }) =>
    // Braces would be read as a placeholder of the message.
    labelIsUserDefined || !label || /[{}]/.test(label) ? (
      <SelectOption key={value} value={value} label={label} shouldNotTranslate />
    ) : (
      <SelectOption key={value} value={value} label={msg(label)} />
    ),
  );

export function reportMissingProject(): null {
  console.error(
    'You tried to display a resource field in a PropertiesEditor that does not support display resources. If you need to display resources, pass additional props (project, resourceManagementProps).',
  );
  return null;
}
