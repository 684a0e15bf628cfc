/** Fields that read and write one property of an object's configuration. */
import type { ObjectConfiguration, Project } from '@core/library';
import { ResourceSelector } from '@editor/pickers/resources/ResourceSelector';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import {
  formatMeasurementUnitShortLabel,
  MeasurementUnitDescription,
} from '@editor/properties/measurementUnits';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import InputAdornment from '@mui/material/InputAdornment';
import Tooltip from '@mui/material/Tooltip';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import type { ReactNode } from 'react';

/**
 * The base of the props of each field here. The configuration is the source of the value: the
 * fields read it while rendering and write to it directly.
 */
interface PropertyFieldProps {
  objectConfiguration: ObjectConfiguration;
  propertyName: string;
  /**
   * The number field falls back to the property name when this is missing.
   */
  id?: string;
  /** Called after a write that changed the stored value. */
  onChange?(value: string): void;
}

/**
 * Returns the property and a function that writes it, shared by the fields below. Values travel as
 * text in both directions, whatever the type of the property.
 */
function useProperty({ objectConfiguration, propertyName, onChange }: PropertyFieldProps) {
  const forceUpdate = useForceUpdate();
  const getProperty = () => objectConfiguration.getProperties().get(propertyName);
  const write = (text: string) => {
    const previous = getProperty().getValue();
    objectConfiguration.updateProperty(propertyName, text);
    // The value is read back because the object may store another form than it was given, or
    // refuse the text. The listener gets the stored form, and hears nothing when the write had no
    // effect.
    const stored = getProperty().getValue();
    if (stored !== previous) onChange?.(stored);
    // The configuration is changed in place, which React cannot notice, so the field has to ask
    // for its own render. It does so even after a refused write.
    forceUpdate();
  };
  return [getProperty(), write] as const;
}

/**
 * With commitOnBlur the text is handed over when the field is left instead of while typing.
 */
export function PropertyNumberField(props: PropertyFieldProps & { commitOnBlur?: boolean }) {
  const [property, write] = useProperty(props);
  const unit = property.getMeasurementUnit();
  // An empty short label leaves out the adornment together with its tooltip.
  const unitLabel = formatMeasurementUnitShortLabel(unit);
  return (
    <SemiControlledTextField
      id={props.id ?? props.propertyName}
      commitOnBlur={props.commitOnBlur}
      type="number"
      floatingLabelText={property.getLabel()}
      floatingLabelFixed
      fullWidth
      value={property.getValue()}
      onChange={(text) => {
        // An emptied field or a lone minus sign parses to NaN and is not written, so the last
        // number stays stored. What is written is the text itself, not the parsed number.
        if (!Number.isNaN(Number.parseFloat(text))) write(text);
      }}
      endAdornment={
        unitLabel && (
          <Tooltip
            describeChild
            title={
              <MeasurementUnitDescription
                label={unit.getLabel()}
                description={unit.getDescription()}
                elementsWithWords={unit.getElementsWithWords()}
              />
            }
          >
            <InputAdornment position="end">{unitLabel}</InputAdornment>
          </Tooltip>
        )
      }
    />
  );
}

/** A `label` replaces the label and the description of the property. */
export function PropertyCheckbox(props: PropertyFieldProps & { label?: string }) {
  // Writing and reading use different forms: a check is written as 1 or 0, while the stored value
  // is compared with the word true. This relies on the object converting one to the other.
  const [property, write] = useProperty(props);
  return (
    <Checkbox
      id={props.id}
      label={props.label ?? property.getLabel()}
      tooltipOrHelperText={props.label ? undefined : property.getDescription()}
      checked={property.getValue() === 'true'}
      onCheck={(_event, checked) => write(checked ? '1' : '0')}
    />
  );
}

/** Offers the choices of the property, unless it is given other options. */
export function PropertySelectField(props: PropertyFieldProps & { children?: ReactNode }) {
  // Options passed as children replace the declared choices entirely, and their values must then
  // be ones the property accepts. Labels of declared choices are shown without being translated.
  const [property, write] = useProperty(props);
  return (
    <SelectField
      id={props.id}
      fullWidth
      floatingLabelText={property.getLabel()}
      helperMarkdownText={property.getDescription()}
      value={property.getValue()}
      onChange={(_event, _index, value) => write(value)}
    >
      {props.children ??
        property
          .getChoices()
          .toJSArray()
          .map((choice) => (
            <SelectOption
              key={choice.getValue()}
              value={choice.getValue()}
              label={choice.getLabel()}
              shouldNotTranslate
            />
          ))}
    </SelectField>
  );
}

/**
 * The two additions are passed on to the resource selector, which needs the project to look up
 * resources.
 */
interface PropertyResourceFieldProps extends PropertyFieldProps {
  project: Project;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
}

export function PropertyResourceField(props: PropertyResourceFieldProps) {
  const [property, write] = useProperty(props);
  // The first entry of the extra info names the kind of resource to offer. The size is checked
  // first because the list can be empty, in which case the kind is an empty string.
  const kinds = property.getExtraInfo();
  return (
    <ResourceSelector
      id={props.propertyName}
      project={props.project}
      projectScopedContainersAccessor={props.projectScopedContainersAccessor}
      resourceKind={kinds.size() > 0 ? kinds.at(0) : ''}
      floatingLabelText={property.getLabel()}
      initialResourceName={property.getValue()}
      onChange={write}
      fullWidth
    />
  );
}
