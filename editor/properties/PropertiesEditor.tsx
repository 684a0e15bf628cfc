/*
 * Draws a schema of fields, buttons, titles and nested groups as a dialog form. Both exported
 * components get a shared form object from `useForm` and pass it down to `renderEntries` and
 * `renderEntry`, which call each other to walk nested containers. Edits leave through that form
 * object, inside the field controls or a button's click handler. An entry that yields nothing is
 * dropped before layout, so it takes no slot in the row or column.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { EditIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Row } from '@ui/layout/Row';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { Subheader } from '@ui/text/Subheader';
import { Text } from '@ui/text/Text';
import { Fragment, type ReactNode, useState } from 'react';
import { DialogField } from './internal/DialogField';
import { editButtonMarker, type Form, type FormProps, getEntryKey, useForm } from './internal/form';
import { hasMixedValues } from './schema/fieldValues';
import type { PropertiesEditorField, Schema } from './schema/PropertiesEditorField';
import {
  filterSchemaByVisibility,
  hasSchemaNonDefaultValues,
  hasVisibleFields,
  isHiddenForLackOfChoice,
} from './schema/schemaVisibility';

/**
 * Leaving `onRefreshAllFields` out means callers of the dialog forms can't pass that callback.
 */
export type PropertiesEditorProps<Instance> = Omit<FormProps<Instance>, 'onRefreshAllFields'>;

/** Shows a schema as a form of full-size fields, for dialogs. */
export function PropertiesEditor<Instance>(
  props: PropertiesEditorProps<Instance> & { mode?: 'row' | 'column' },
) {
  const form = useForm(props);
  return form && renderEntries(form, props.schema, props.mode);
}

/**
 * Recurses through `renderEntry` for containers, with the container's own type as `mode`. Anything
 * other than 'row', including undefined, gives a column.
 */
function renderEntries<Instance>(form: Form<Instance>, schema: Schema<Instance>, mode?: 'row' | 'column') {
  // The key is built from the index in the schema, not from the position among the shown entries,
  // so hiding one entry doesn't shift the index used for those after it.
  const entries = schema.flatMap((entry, index) => {
    const content = renderEntry(form, entry);
    return content ? [<Fragment key={getEntryKey(entry, index)}>{content}</Fragment>] : [];
  });
  // The length counts shown entries only: a row of five entries, two of which yield null, counts
  // as 3 and so sets `noResponsiveLandscape`.
  return mode === 'row' ? (
    <ResponsiveRowStack noMargin noResponsiveLandscape={entries.length <= 3}>
      {entries}
    </ResponsiveRowStack>
  ) : (
    <ColumnStack noMargin>{entries}</ColumnStack>
  );
}

/**
 * The order of the tests matters: a plain field is recognized by having neither `children` nor
 * `nonFieldType`.
 */
function renderEntry<Instance>(form: Form<Instance>, entry: PropertiesEditorField<Instance>): ReactNode {
  if ('children' in entry)
    return (
      <div>
        {entry.type === 'row' ? (
          entry.title && <Text size="block-title">{entry.title}</Text>
        ) : (
          <Subheader>{entry.name}</Subheader>
        )}
        {renderEntries(form, entry.children, entry.type)}
      </div>
    );
  // Returning null here, rather than leaving it to `DialogField`, is what removes the entry: a
  // `DialogField` element is truthy even when it renders nothing, and would still be counted.
  if (!('nonFieldType' in entry))
    return entry.name === editButtonMarker || isHiddenForLackOfChoice(entry) ? null : (
      <DialogField form={form} field={entry} />
    );
  if (entry.nonFieldType === 'sectionTitle') return <Text>{entry.name}</Text>;
  // The remaining kinds of non-field have no dialog form and are dropped.
  if (entry.nonFieldType !== 'button') return null;
  // The handler receives `form.first` alone, however many instances are edited. The button locks
  // only when `disabled` is set and the instances also differ.
  return (
    <RaisedButton
      fullWidth
      primary
      icon={<EditIcon />}
      label={entry.label}
      disabled={!!entry.disabled && hasMixedValues({ instances: form.instances, field: entry })}
      onClick={() => entry.onClick(form.first)}
    />
  );
}

interface PropertiesEditorByVisibilityProps<Instance> extends PropertiesEditorProps<Instance> {
  /** Shown when there is nothing to edit. */
  placeholder?: ReactNode;
  /** By default, the section starts open when it holds a value that isn't the default one. */
  isAdvancedSectionInitiallyUncollapsed?: boolean;
}

/** Shows the basic fields, then the advanced and deprecated ones in a folding section. */
export function PropertiesEditorByVisibility<Instance>({
  placeholder,
  isAdvancedSectionInitiallyUncollapsed,
  ...props
}: PropertiesEditorByVisibilityProps<Instance>) {
  const basic = filterSchemaByVisibility(props.schema, 'basic');
  const advanced = filterSchemaByVisibility(props.schema, 'advanced');
  const deprecated = filterSchemaByVisibility(props.schema, 'deprecated');
  // The initializer runs once, on mount, so editing a value later neither opens nor folds the
  // section. With `??`, an explicit false keeps it closed even when advanced values differ from
  // their defaults.
  const [isInitiallyOpen] = useState(
    () => isAdvancedSectionInitiallyUncollapsed ?? hasSchemaNonDefaultValues(advanced, props.instances),
  );
  // Nothing sets this back to false: once shown, deprecated fields stay until the component
  // unmounts.
  const [showsDeprecated, setShowsDeprecated] = useState(false);
  // One form for all three parts: a field of one may change the values of another.
  const form = useForm(props);

  // Deprecated entries count by number, not by visibility, because the button that reveals them is
  // itself something to show. This return has to stay below the hooks, which React must meet in
  // the same order on every render.
  if (!form || !(hasVisibleFields(basic) || hasVisibleFields(advanced) || deprecated.length > 0))
    return placeholder ? (
      <Column expand>
        <CenteredEmptyMessage>{placeholder}</CenteredEmptyMessage>
      </Column>
    ) : null;

  // The section appears if either part has entries: no advanced and two deprecated ones still give
  // a section, holding just the button.
  return (
    <ColumnStack noMargin expand>
      {renderEntries(form, basic)}
      {advanced.length + deprecated.length > 0 && (
        <FoldingSection noMargin defaultExpanded={isInitiallyOpen}>
          <FoldingSectionHeader noMargin>
            <Text size="sub-title">{t('Advanced properties')}</Text>
          </FoldingSectionHeader>
          <FoldingSectionBody disableGutters>
            <ColumnStack noMargin expand>
              {renderEntries(form, advanced)}
              {showsDeprecated && renderEntries(form, deprecated)}
              {!showsDeprecated && deprecated.length > 0 && (
                <Row justifyContent="center">
                  <FlatButton label={t('Show deprecated options')} onClick={() => setShowsDeprecated(true)} />
                </Row>
              )}
            </ColumnStack>
          </FoldingSectionBody>
        </FoldingSection>
      )}
    </ColumnStack>
  );
}
