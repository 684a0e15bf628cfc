/*
 * Renders a schema as the dense forms of side panels. The exported components build one form
 * object with `useForm`, then `renderEntries` lays out a list while `renderEntry` sends each entry
 * to a compact field, to `renderNonField`, or back to `renderEntries` for a container. Layout
 * options travel down as a separate argument, so each container decides the arrangement of its own
 * children only. Changes go back through the form object that all the entries share.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { CompactToggleButtons } from '@ui/compactFields/CompactToggleButtons';
import { EditIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Row } from '@ui/layout/Row';
import { RowStack } from '@ui/layout/RowStack';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { Fragment, type ReactNode } from 'react';
import { CompactField } from '../internal/CompactField';
import { editButtonMarker, type Form, type FormProps, getEntryKey, useForm } from '../internal/form';
import { getFieldValue, hasMixedValues } from '../schema/fieldValues';
import type {
  FieldContainer,
  NonField,
  PropertiesEditorField,
  Schema,
} from '../schema/PropertiesEditorField';
import {
  filterSchemaByVisibility,
  hasSchemaNonDefaultValues,
  hasVisibleFields,
  isHiddenForLackOfChoice,
} from '../schema/schemaVisibility';
import { CompactPropertiesLevel2Separator, CompactPropertiesSeparator } from './CompactPropertiesSeparator';
import { ShowMoreSection } from './ShowMoreSection';

/**
 * The options of a container, reused as props of the whole editor, so that the top level and
 * nested containers go through the same `renderEntries`.
 */
type Layout<Instance> = Pick<FieldContainer<Instance>, 'preventWrap' | 'removeSpacers' | 'isHidden'> & {
  mode?: 'row' | 'column';
};

/** Shows a schema in the dense style of side panels. */
export function CompactPropertiesEditor<Instance>(props: FormProps<Instance> & Layout<Instance>) {
  const form = useForm(props);
  // The props serve twice: as the source of the schema and as the layout of the outermost list.
  return form && renderEntries(form, props.schema, props);
}

interface CompactPropertiesEditorByVisibilityProps<Instance> extends FormProps<Instance> {
  /** Shown when there is nothing to edit. */
  placeholder?: ReactNode;
  /**
   * Receives the basic part after filtering. Its result is what gets drawn and what decides on the
   * placeholder; the advanced part doesn't pass through it.
   */
  customizeBasicSchema?(schema: Schema<Instance>): Schema<Instance>;
}

/** Shows the basic fields, and the advanced ones behind "Show more". Deprecated fields are left out. */
export function CompactPropertiesEditorByVisibility<Instance>({
  placeholder,
  customizeBasicSchema = (schema) => schema,
  ...props
}: CompactPropertiesEditorByVisibilityProps<Instance>) {
  const form = useForm(props);
  // Leaves before any filtering. A hook added to this component must go above this line.
  if (!form) return null;
  const basic = customizeBasicSchema(filterSchemaByVisibility(props.schema, 'basic'));
  const advanced = filterSchemaByVisibility(props.schema, 'advanced');
  // The placeholder needs both parts to be empty: with no basic field but one advanced entry, the
  // user sees the "Show more" button and no message.
  return (
    <ColumnStack noMargin expand noOverflowParent>
      {hasVisibleFields(basic) || advanced.length > 0 ? (
        renderEntries(form, basic, {})
      ) : (
        <Text size="body2" align="center" color="secondary">
          {placeholder}
        </Text>
      )}
      {advanced.length > 0 && (
        <ShowMoreSection uncollapsedByDefault={hasSchemaNonDefaultValues(advanced, props.instances)}>
          {renderEntries(form, advanced, {})}
        </ShowMoreSection>
      )}
    </ColumnStack>
  );
}

/** Fields with a label go below each other when the panel is too narrow for their labels. */
const WrappingRow = styled('div')({
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: 8,
  flex: 1,
  minWidth: 0,
  '&& > label': { flexBasis: 200 },
});

/**
 * A row wraps unless `preventWrap` is set. `removeSpacers` picks the stack without spacing for
 * columns and non-wrapping rows, while a wrapping row keeps its own gap of 8.
 */
function renderEntries<Instance>(form: Form<Instance>, schema: Schema<Instance>, layout: Layout<Instance>) {
  // Asked again on each render with the edited instances, so a change of value can show or hide
  // the whole list.
  if (layout.isHidden?.(form.instances)) return null;
  // Entries without content are left out, so the stack puts no spacing around them.
  const entries = schema.flatMap((entry, index) => {
    const content = renderEntry(form, entry);
    return content ? [<Fragment key={getEntryKey(entry, index)}>{content}</Fragment>] : [];
  });
  if (layout.mode !== 'row') {
    const Stack = layout.removeSpacers ? Column : ColumnStack;
    return (
      <Stack noMargin expand noOverflowParent>
        {entries}
      </Stack>
    );
  }
  if (!layout.preventWrap) return <WrappingRow>{entries}</WrappingRow>;
  const Stack = layout.removeSpacers ? Row : RowStack;
  return (
    <Stack noMargin expand alignItems="center">
      {entries}
    </Stack>
  );
}

/**
 * Non-fields are tested first, then containers are told from fields by `children`. The edit button
 * marker and fields without a real choice yield null, which drops them from the list.
 */
function renderEntry<Instance>(form: Form<Instance>, entry: PropertiesEditorField<Instance>): ReactNode {
  if ('nonFieldType' in entry) return renderNonField(form, entry);
  if (!('children' in entry))
    return entry.name === editButtonMarker || isHiddenForLackOfChoice(entry) ? null : (
      <CompactField form={form} field={entry} />
    );

  // A container's `type` becomes the `mode` of its layout; its other options are passed on under
  // their own names.
  const content = renderEntries(form, entry.children, { ...entry, mode: entry.type });
  // Without a title there is no wrapper, so the children's stack sits directly in the parent's.
  if (!entry.title) return content;
  return (
    <ColumnStack noMargin expand noOverflowParent>
      <div style={{ display: 'flex', alignItems: 'center', gap: 8, marginTop: entry.isSubgroup ? 0 : 4 }}>
        <Text
          noMargin
          size={entry.isSubgroup ? 'body-small' : 'body'}
          color={entry.isSubgroup ? 'secondary' : 'primary'}
        >
          {entry.title}
        </Text>
        <CompactPropertiesLevel2Separator />
      </div>
      {content}
    </ColumnStack>
  );
}

/**
 * `titleIcon` must match the class name that the 'title' case gives to `renderLeftIcon`. The zero
 * minimum width lets a long value shrink and end in an ellipsis.
 */
const TitleLine = styled('div')({
  display: 'flex',
  alignItems: 'center',
  gap: 4,
  flex: 1,
  minWidth: 0,
  '& .titleIcon': { fontSize: 18, flexShrink: 0 },
});

/**
 * The two pseudo-elements share the free height equally, which centers the child between two
 * vertical lines. That height comes from stretching to the row's.
 */
const BetweenBars = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  alignSelf: 'stretch',
  '&::before, &::after': { content: '""', flex: 1, borderLeft: '1px solid var(--theme-secondary-color)' },
});

function renderNonField<Instance>(form: Form<Instance>, entry: NonField<Instance>): ReactNode {
  const { instances } = form;
  switch (entry.nonFieldType) {
    case 'title': {
      // When the instances differ, the entry's default value stands in, or else a translated
      // "Multiple Values". Otherwise the value is read only if the entry has a getter. For a title
      // "Object" and the value "Hero", the line reads "Object -" followed by "Hero"; with no value
      // it is just "Object", in the larger title style.
      const value = hasMixedValues({ instances, field: entry })
        ? entry.defaultValue || t('Multiple Values')
        : entry.getValue && getFieldValue({ instances, field: entry });
      return (
        <TitleLine>
          {entry.renderLeftIcon?.('titleIcon')}
          <Text noMargin noShrink size={value ? 'body' : 'sub-title'}>
            {value ? `${entry.title} -` : entry.title}
          </Text>
          {value && (
            <Text noMargin allowSelection style={textEllipsisStyle}>
              {value}
            </Text>
          )}
        </TitleLine>
      );
    }
    case 'sectionTitle':
      return (
        <div>
          <CompactPropertiesSeparator />
          <Text size="sub-title">{entry.title}</Text>
        </div>
      );
    case 'button': {
      // Handed to `getIcon` too, so that an entry's own icon gets the same size as the default
      // pencil.
      const style = { fontSize: 18 };
      const icon = entry.getIcon?.(style) ?? <EditIcon style={style} />;
      return (
        <FlatButton
          fullWidth
          primary
          label={entry.label}
          {...(entry.showRightIcon ? { rightIcon: icon } : { leftIcon: icon })}
          disabled={!!entry.disabled && hasMixedValues({ instances, field: entry })}
          onClick={() => entry.onClick(form.first)}
        />
      );
    }
    case 'toggleButtons':
      return (
        <CompactToggleButtons
          id={entry.name}
          expand
          buttons={entry.buttons.map((button) => {
            // A button counts as active only if all instances have it on.
            const isActive = instances.every((instance) => button.getValue(instance));
            // The new state is worked out once from the combined state, not per instance. With on,
            // on, off the button is inactive, so a click turns it on for the instances; the next
            // click turns it off.
            const onClick = () => form.change(entry, (instance) => button.setValue(instance, !isActive));
            return {
              id: button.name,
              renderIcon: button.renderIcon,
              tooltip: button.tooltip,
              isActive,
              onClick,
            };
          })}
        />
      );
    case 'verticalCenterWithBar':
      return (
        <BetweenBars>
          <CompactField form={form} field={entry.child} />
        </BetweenBars>
      );
  }
}
